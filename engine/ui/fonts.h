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
    float x = 0, y = 0; ///< its lower left corner from the pen, pixels
    float width = 0, height = 0;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};

/// Letters are measured in parts of their size, without a window: layout is the same everywhere, at every resolution.
namespace Fonts {
constexpr float CapitalHeight = 0.714f;

/// The way to the next letter.
float Advance(Face face, uint32_t letter);
/// What is added between two letters, mostly less than 0.
float Kerning(Face face, uint32_t left, uint32_t right);

/// The place of an icon in its font; 0 when there is none of that name.
uint32_t IconLetter(std::string_view name);
int CountLetters(std::string_view text);
uint32_t ToUpper(uint32_t letter); ///< Latin, Greek and Cyrillic

/// The letter drawn so many pixels high. Larger ones than `LargestGlyph` are to be stretched.
constexpr int LargestGlyph = 300;
const Glyph& Get(Face face, int pixels, uint32_t letter);

/// The picture of all letters, one byte a pixel.
constexpr int AtlasSize = 2048;
const std::vector<uint8_t>& Atlas();
/// The rows that changed since the last call, as first and last; first above last when none did.
struct Rows {
    int first, last;
};
Rows TakeChangedRows();
/// Between two pictures: throws away all letters when there was no more room, so that those in use are drawn anew.
void Tidy();
/// Some letter found no room since then, and isn't drawn.
bool AreFull();
}
