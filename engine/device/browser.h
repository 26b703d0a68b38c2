#pragma once

#include <string>

/// The system's browser.
namespace Browser {
/// Only http and https addresses; others are refused with a log line. Never goes through a shell.
bool Open(const std::string& address);
/// Tests see what would be opened, and nothing is.
void SetTest(bool test);
std::string LastOpened();
}
