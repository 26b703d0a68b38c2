#pragma once

#include "game/data/config/library.h"

#include <string>
#include <vector>

/// What the library knows of one enemy or item.
struct LibraryEntry {
    using Kind = ConfigLibrary::Kind;

    bool IsEnemy() const { return kind == ConfigLibrary::Enemies; }
    /// False for none at all.
    explicit operator bool() const { return id >= 0; }

    /// All of a kind, as they stand in the list.
    static std::vector<LibraryEntry> AllOf(Kind kind);

    /// How often it was met, or how many were owned.
    int Count() const;
    int CountForOpen() const;
    bool IsOpen() const { return Count() >= CountForOpen(); }
    /// It is open, and its reward waits.
    bool HasReward() const;

    // Text keys, the picture, and the template that shows it
    std::string Name() const, Description() const, Picture() const, Art() const;

    Kind kind{};
    int id = -1;
    bool operator==(const LibraryEntry&) const = default;
};
