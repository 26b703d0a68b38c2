#pragma once

#include "engine/core/enums.h"
#include "engine/core/math.h"

#include <string>
#include <string_view>
#include <vector>

/// Display for titles, buttons and numbers; text for sentences; narrow for labels; icons by their names.
ENUM(Face, Display, Text, Narrow, Icon)

/// One letter as it lies on the shared picture of all letters.
struct Glyph {
    float advance = 0;     ///< pixels to the next one
    float x = 0, y = 0;    ///< its lower left corner from the pen, pixels
    float width = 0, height = 0;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};

/// Letters are measured without a window, so that layout is the same everywhere.
namespace Fonts {
const Glyph& Get(Face face, int pixels, uint32_t letter);
float Ascent(Face face, int pixels);
/// The place of an icon in its font; 0 when there is none of that name.
uint32_t IconLetter(std::string_view name);
/// The letters of a UTF-8 text; broken bytes become question marks.
std::vector<uint32_t> Letters(std::string_view text);
std::string ToUpper(std::string_view text); ///< Latin and Cyrillic

/// The picture of all letters, one byte a pixel. `Revision` grows when letters were added.
constexpr int AtlasSize = 2048;
const std::vector<uint8_t>& Atlas();
int Revision();
}
