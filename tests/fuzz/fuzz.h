#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Gives a reader damaged copies of whole inputs, the same ones every time:
///
///     TEST(Fuzz, Looks) { Fuzz(AssetsBelow("looks", ".json"), [](const std::string& text) { LookFile::Put("damaged", text); }); }
///
/// What is damaged may be refused, left out or read as something else. Faults are whatever the reader throws, a crash, a report of
/// the sanitizers, and more than 0.2 s for one input. The test tells the input then, and the command that repeats it. `tools/fuzz`
/// gives it as many inputs as one likes.
///
/// Samples are also read as they are, and first. The smallest input that once hurt stands among them; those that hurt by their
/// length aren't damaged further.
void Fuzz(const std::vector<std::string>& samples, const std::function<void(const std::string& text)>& read, int count = 300, double slowest = 0.2);

/// "<a><a><a></a></a></a>"
std::string Repeat(int count, std::string_view begin, std::string_view end = "");

/// For what a reader lets through though it makes no sense.
inline void Expect(bool isTrue, const std::string& what) {
    if (!isTrue) throw std::logic_error(what);
}

/// All files of a folder and below it that are no longer than so many bytes.
std::vector<std::string> AssetsBelow(const std::string& folder, const std::string& ending, size_t longest = 4000);
