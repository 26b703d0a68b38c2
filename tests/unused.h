#pragma once

#include <filesystem>

/// Lists the functions of headers, the components and the texts that neither code nor assets use. Uses in tests don't count. Overrides
/// are left out.
void ListUnused(const std::filesystem::path& root, const std::filesystem::path& list);
