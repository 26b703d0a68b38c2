#pragma once

/// Loads all tables, templates, scenes, looks, shapes and sounds as the game would. Logs each error; returns true if there is none.
bool CheckAssets();
