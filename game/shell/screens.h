#pragma once

#include "game/contracts/enum_forwards.h"

class IPanel;
class Screen;

/// The stack of everything that is open: a scene's main screen at the bottom, panels above it. `Game::States` returns their states.
namespace Screens {
/// Puts a screen on top of the stack, without showing it. Notifies the screens that it covers, which may then close.
void Open(Screen& screen);
void Close(Screen& screen);
/// Handles the back key and the top bar's back button.
void Back();
/// Returns null while the top state has no screen, for example in a loading level or the results.
Screen* Top();
/// Whether anything covers the scene, including offers and dialogs that aren't screens. Check this before opening anything that the
/// player didn't ask for.
bool IsSceneCovered();
/// Finds the screen with this state in the loaded scenes, open or not. Null when there is none.
Screen* Of(Contracts::Game::GameState state);
}

/// Like `Screens::Of`, but returns an `IPanel`, or null if there is none.
IPanel* PanelOf(Contracts::Game::GameState state);
