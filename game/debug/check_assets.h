#pragma once

/// Reads all tables, templates, scenes, looks, shapes and sounds as the game would. Each mistake is a line in the log; true when
/// there is none.
bool CheckAssets();
