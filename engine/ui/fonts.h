#pragma once

#include "engine/core/enums.h"
#include "engine/core/math.h"

#include <string>
#include <string_view>
#include <vector>

/// The fonts: Display for titles, buttons and numbers, Text for sentences, Narrow for labels, Icon for symbols.
ENUM(Face, Display, Text, Narrow, Icon)

/// A glyph and its rectangle in the glyph atlas.
struct Glyph {
    float x = 0, y = 0; ///< lower left corner, relative to the pen, pixels
    float width = 0, height = 0;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};

/// Measures and draws characters. Measurements are fractions of the font size and need no window, so the layout is the same
/// everywhere.
namespace Fonts {
constexpr float CapitalHeight = 0.714f;

/// Distance from one character to the next.
float Advance(Face face, uint32_t codepoint);
/// Distance added between two characters, usually negative.
float Kerning(Face face, uint32_t left, uint32_t right);

/// The code point of an icon in its font; 0 if there is no such icon.
uint32_t IconCodepoint(std::string_view name);
int CountCharacters(std::string_view text);
uint32_t ToUpper(uint32_t codepoint); ///< Latin, Greek and Cyrillic

/// Largest size of a glyph, in pixels. `Get` returns this size for larger text, too: the caller scales it up.
constexpr int LargestGlyph = 300;
const Glyph& Get(Face face, int pixels, uint32_t codepoint);

/// The glyph atlas: all glyphs drawn so far, one byte per pixel.
constexpr int AtlasSize = 2048;
const std::vector<uint8_t>& Atlas();
/// The rows of the atlas that changed since the last call. `first` is greater than `last` if none did.
struct Rows {
    int first, last;
};
Rows TakeChangedRows();
/// Empties the atlas if it was full, so that the glyphs in use are drawn again. Call it only before a frame is painted.
void Tidy();
/// True if a glyph hasn't fit into the atlas since the last `Tidy`, and so isn't drawn.
bool AreFull();
}
