#pragma once

#include "game/contracts/enum_forwards.h"

#include <optional>

/// The parts of the top bar that are visible while a screen is on top. If there are none, the bar is hidden.
struct TopBarParts {
    enum class Button { None, Settings, Back, Exit };

    Button button = Button::None; ///< the button in the left corner
    bool leftPanel = false;       ///< whatever is next to that button: the VIP status, and additions by the scene
    bool stars = false, resources = false, keys = false;
    bool missions = false; ///< the daily bonus and the weekly missions, once the first lessons are over
    bool boxes = false, shop = false;

    bool operator==(const TopBarParts&) const = default;
};

/// A scene's own view, or a panel above it. `Screens` keeps track of the open ones.
class Screen {
public:
    /// How much a screen covers of the screens below it.
    enum class Cover {
        Nothing, ///< for dialogs and side panels
        Panels,  ///< for large windows, of which only one is open at a time
        Scene    ///< everything else is hidden
    };

    virtual ~Screen() = default;
    virtual Contracts::Game::GameState GameState() const; ///< `Panel` unless overridden
    /// An empty result leaves the top bar as it is.
    virtual std::optional<TopBarParts> BarParts() const { return std::nullopt; }
    virtual Cover Covers() const { return Cover::Nothing; }

    /// Called when the player goes back, by key or by the bar's button. Panels then close.
    virtual void Back() = 0;
    /// Called when this becomes the top screen, for the first time or again.
    virtual void OnTop() {}
    /// Called when a screen that covers panels or the scene opens above this one.
    virtual void OnCovered(Cover) {}
};
