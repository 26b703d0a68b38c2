#pragma once

#include <string>

/// A program of the graphics library from its two shaders, each a whole text. What doesn't compile or link is logged.
unsigned LinkProgram(const std::string& vertex, const std::string& fragment);

/// For a new vertex array whose inputs will move from draw to draw. Some machines lay such an array out anew after a few draws and then
/// compile each program again, which would hold up a fight; this brings them there before the first. `place` is one of those inputs, to
/// be set afterwards. The array, its buffer and a program are bound.
void SettleArray(unsigned place);
