#pragma once

#include <filesystem>

/// Writes down the functions of the headers that neither code nor assets name anywhere else. Tests don't count, nor do overrides.
void ListUnused(const std::filesystem::path& root, const std::filesystem::path& list);
