#pragma once

#include "game/data/config/library.h"

#include <string>
#include <vector>

/// An enemy or item in the library, with the player's progress.
struct LibraryEntry {
    using Kind = ConfigLibrary::Kind;

    bool IsEnemy() const { return kind == ConfigLibrary::Enemies; }
    /// False for an empty entry.
    explicit operator bool() const { return id >= 0; }

    /// All entries of a kind, in display order.
    static std::vector<LibraryEntry> AllOf(Kind kind);

    /// How often the enemy was met, or how many of the item the player has ever had.
    int Count() const;
    int CountForOpen() const;
    bool IsOpen() const { return Count() >= CountForOpen(); }
    /// True while the entry is unlocked and its reward not yet taken.
    bool HasReward() const;

    // Text keys, the icon, and the template of the model
    std::string Name() const, Description() const, Picture() const, Art() const;

    Kind kind{};
    int id = -1;
    bool operator==(const LibraryEntry&) const = default;
};
