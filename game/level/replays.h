#pragma once

#include <optional>
#include <string_view>

/// The pack to whose levels a film of the cinema belongs: its place may have to be fetched. Nothing for one that has a place of its own.
std::optional<int> PackOfReplay(std::string_view film);
