#pragma once

/// Loads all tables, templates, scenes, animations, shapes and sounds as the game would. Logs each error; returns true if there is
/// none.
bool CheckAssets();
