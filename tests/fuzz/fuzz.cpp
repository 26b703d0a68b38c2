#include "tests/fuzz/fuzz.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/scene_reader.h"
#include "tests/fuzz/damage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <ctime>

#include <fcntl.h>
#include <unistd.h>

extern "C" void __sanitizer_set_death_callback(void (*)()) __attribute__((weak));

namespace {
#ifdef __SANITIZE_ADDRESS__
constexpr double Patience = 5; // sanitizers slow everything down
#else
constexpr double Patience = 1;
#endif
constexpr unsigned Endless = 60;
constexpr int MostFaults = 10;
constexpr size_t LongestToDamage = 30'000; // bytes

/// The current input, for the report of a crash.
struct {
    std::string name, file;
    const std::string* text = nullptr;
    int64_t number = 0;
} now;

/// Also called during a crash, so it must not allocate memory.
void KeepInput() {
    if (!now.text) return;
    const int file = ::open(now.file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    char line[300];
    const int length = std::snprintf(line, sizeof line, "\nInput %lld lies in %s. Again: tools/fuzz %s 1 %lld\n", (long long)now.number,
                                     now.file.c_str(), now.name.c_str(), (long long)now.number);
    if (::write(file, now.text->data(), now.text->size()) < 0 || ::write(STDERR_FILENO, line, size_t(length)) < 0) ::_exit(3);
    ::close(file);
}

/// Reports the input that crashes the program.
class Watch {
public:
    Watch() {
        static char stack[64 * 1024]; // the normal stack may have overflowed
        const stack_t aside{stack, 0, sizeof stack};
        ::sigaltstack(&aside, nullptr);
        struct sigaction action {};
        action.sa_handler = [](int signal) {
            KeepInput();
            std::signal(signal, SIG_DFL);
            std::raise(signal);
        };
        action.sa_flags = SA_ONSTACK | SA_NODEFER;
        for (size_t i = 0; i < std::size(Signals); ++i)
            if (!__sanitizer_set_death_callback || Signals[i] == SIGALRM || Signals[i] == SIGABRT) ::sigaction(Signals[i], &action, &_before[i]);
            else ::sigaction(Signals[i], nullptr, &_before[i]);
        if (__sanitizer_set_death_callback) __sanitizer_set_death_callback(KeepInput);
    }
    ~Watch() {
        ::alarm(0);
        for (size_t i = 0; i < std::size(Signals); ++i) ::sigaction(Signals[i], &_before[i], nullptr);
    }

private:
    static constexpr int Signals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGABRT, SIGALRM};
    struct sigaction _before[std::size(Signals)];
};

double Seconds(clockid_t clock) {
    timespec time{};
    ::clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

/// Returns what went wrong while reading the text; empty if nothing did.
std::string Try(const std::function<void(const std::string&)>& read, const std::string& text, double slowest) {
    now.text = &text;
    std::string fault;
    double passed = 0;
    int tries = 0;
    do { // anything can be slow once on a busy computer
        const double begin = Seconds(CLOCK_THREAD_CPUTIME_ID);
        try {
            read(text);
        } catch (const std::exception& error) {
            fault = error.what();
        }
        passed = Seconds(CLOCK_THREAD_CPUTIME_ID) - begin;
    } while (fault.empty() && passed > slowest * Patience && ++tries < 3);
    if (fault.empty() && passed > slowest * Patience) fault = Format("it took {} s", float(passed));
    if (!fault.empty()) KeepInput();
    now.text = nullptr;
    return fault;
}
}

void Fuzz(const std::vector<std::string>& samples, const std::function<void(const std::string&)>& read, int count, double slowest) {
    ASSERT_FALSE(samples.empty());
    now.name = testing::UnitTest::GetInstance()->current_test_info()->name();
    now.file = std::filesystem::temp_directory_path() / ("fuzz-" + now.name);
    int64_t first = 0, last = count;
    if (const char* wish = std::getenv("AUTOVORE_FUZZ")) { // number of inputs and index of the first, or a file to test unchanged
        const std::string_view text = wish, number = text.substr(0, text.find(' '));
        if (const auto whole = Files::Read(wish)) {
            EXPECT_EQ(Try(read, *whole, slowest), "");
            return;
        }
        first = ParseLong(text.substr(std::min(number.size(), text.size()))).value_or(0);
        last = first + ParseLong(number).value_or(count);
    }
    Log::SetPrintLevel(Log::Level(4));
    int faults = 0;
    const Watch watch;
    const double begin = Seconds(CLOCK_MONOTONIC);
    const int64_t start = first;
    for (const std::string& sample : samples) EXPECT_EQ(Try(read, sample, slowest), "") << sample.substr(0, 1000);
    std::vector<std::string> whole = samples;
    std::erase_if(whole, [](const std::string& sample) { return sample.size() > LongestToDamage; });
    for (double armed = 0; now.number = first, first < last && faults < MostFaults; ++first) {
        if (const double time = Seconds(CLOCK_MONOTONIC); time > armed + 1) {
            armed = time;
            ::alarm(Endless);
        }
        Damage damage{uint64_t(first)};
        const std::string text = damage(whole[damage.Draw(whole.size())]);
        const std::string fault = Try(read, text, slowest);
        if (fault.empty()) continue;
        ADD_FAILURE() << fault << "\n" << text.substr(0, 1000);
        ++faults;
    }
    if (std::getenv("AUTOVORE_FUZZ"))
        std::printf("%s: %lld inputs, %.0f a second\n", now.name.c_str(), (long long)(first - start),
                    double(first - start) / (Seconds(CLOCK_MONOTONIC) - begin));
    Log::Clear();
}

std::string Repeat(int count, std::string_view begin, std::string_view end) {
    std::string text;
    for (int i = 0; i < count; ++i) text += begin;
    for (int i = 0; i < count; ++i) text += end;
    return text;
}

std::vector<std::string> AssetsBelow(const std::string& folder, const std::string& ending, size_t longest) {
    std::vector<std::string> texts;
    for (const std::string& name : SceneReader::FilesBelow(folder, ending))
        if (auto text = Files::Read(Files::Assets() / folder / (name + ending)); text && text->size() <= longest) texts.push_back(std::move(*text));
    return texts;
}
