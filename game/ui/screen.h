#pragma once

#include "game/contracts/kinds.h"

#include <optional>

/// What the bar at the top shows while a screen is on top. Without anything the bar itself goes.
struct TopBarParts {
    enum class Way { None, Settings, Back, Exit };

    Way way = Way::None; ///< the button in its left corner
    bool isLeft = false; ///< what stands beside that: the VIP status, and what a scene has put there
    bool stars = false, resources = false, keys = false;
    bool missions = false; ///< the daily bonus and the weekly missions, once the first lessons are over
    bool boxes = false, shop = false;

    bool operator==(const TopBarParts&) const = default;
};

/// Something that the player can be in: the view of a scene, or a panel over it. `Screens` keeps those that are open.
class Screen {
public:
    /// What it covers of the screens below it.
    enum class Cover {
        Nothing, ///< a question, or a list at the side
        Panels,  ///< a large window: only one is open at a time
        Scene    ///< nothing else is seen
    };

    virtual ~Screen() = default;
    virtual Contracts::Game::GameState GameState() const; ///< `Panel` unless it says more
    /// Nothing: the bar stays as it is.
    virtual std::optional<TopBarParts> BarParts() const { return std::nullopt; }
    virtual Cover Covers() const { return Cover::Nothing; }

    /// The player wants to go back, by the key or by the bar's button. A panel closes.
    virtual void Back() = 0;
    /// It is what the player sees, for the first time or again.
    virtual void OnTop() {}
    /// One that covers more than nothing has opened above it.
    virtual void MakeRoom(Cover) {}
};
