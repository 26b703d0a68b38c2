#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Feeds a reader damaged copies of valid inputs, the same ones in every run:
///
///     TEST(Fuzz, Looks) { Fuzz(AssetsBelow("looks", ".json"), [](const std::string& text) { LookFile::Put("damaged", text); }); }
///
/// Damaged parts may be rejected, skipped or read as something else. Faults are exceptions from the reader, crashes, reports of the
/// sanitizers, and inputs that take longer than `slowest` seconds. The test then shows the input and the command that repeats it.
/// `tools/fuzz` runs any number of inputs.
///
/// All samples are first read undamaged. They include the smallest inputs that once caused a fault. Very long samples are never
/// damaged.
void Fuzz(const std::vector<std::string>& samples, const std::function<void(const std::string& text)>& read, int count = 300, double slowest = 0.2);

/// Repeats `begin`, then `end`: "<a><a><a></a></a></a>"
std::string Repeat(int count, std::string_view begin, std::string_view end = "");

/// Throws if a reader accepted something that makes no sense.
inline void Expect(bool isTrue, const std::string& what) {
    if (!isTrue) throw std::logic_error(what);
}

/// Returns the texts of all files below a folder that have at most `longest` bytes.
std::vector<std::string> AssetsBelow(const std::string& folder, const std::string& ending, size_t longest = 4000);
