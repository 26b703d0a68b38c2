#include "engine/device/browser.h"

#include "engine/core/log.h"

#include <cstdlib>
#include <spawn.h>
#include <sys/wait.h>

extern char** environ;

namespace Browser {
namespace {
bool isTest = false;
std::string last;
}

bool Open(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        Log::Warning("\"{}\" is no address for a browser", address);
        return false;
    }
    last = address;
    if (isTest) return true;
    // A child of a child, so that nobody has to wait for the browser's end.
    std::string program = "setsid", fork = "-f", opener = "xdg-open", target = address;
    char* arguments[] = {program.data(), fork.data(), opener.data(), target.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, "setsid", nullptr, nullptr, arguments, environ) != 0) return false;
    int status = 0;
    waitpid(child, &status, 0);
    return status == 0;
}

void SetTest(bool test) { isTest = test; }
std::string LastOpened() { return last; }
}
