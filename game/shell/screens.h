#pragma once

#include "game/contracts/kinds.h"

class IPanel;
class Screen;

/// The one stack of what is open: a scene's own view at the bottom, and panels above it. `Game::States` are their states.
namespace Screens {
/// On top of all others, which make room for it. Doesn't show it.
void Open(Screen& screen);
void Close(Screen& screen);
/// What the player wants who presses the back key or the bar's back button.
void Back();
/// Null while the state on top has no screen: a level that loads, the results.
Screen* Top();
/// Whether something lies over the scene, also an offer or a question that is no screen of its own. Nothing comes up by itself then.
bool IsSceneCovered();
/// The screen that has this state in the loaded scenes, open or not; null when there is none.
Screen* Of(Contracts::Game::GameState state);
}

/// The same as a panel, to be shown.
IPanel* PanelOf(Contracts::Game::GameState state);
