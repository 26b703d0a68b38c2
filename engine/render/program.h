#pragma once

#include <string>

/// A program of the graphics library from its two shaders, each a whole text. What doesn't compile or link is logged.
unsigned LinkProgram(const std::string& vertex, const std::string& fragment);
