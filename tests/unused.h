#pragma once

#include <filesystem>

/// Writes down what neither code nor assets name anywhere else: functions of the headers, components, texts. Tests don't count, nor
/// do overrides.
void ListUnused(const std::filesystem::path& root, const std::filesystem::path& list);
