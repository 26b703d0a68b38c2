#include "engine/ui/fonts.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <array>
#include <map>
#include <unordered_map>
#include <utility>

namespace Fonts {
namespace {
constexpr const char* FontFiles[] = {
    "/usr/share/fonts/truetype/open-sans/OpenSans-ExtraBoldItalic.ttf", "/usr/share/fonts/truetype/open-sans/OpenSans-Bold.ttf",
    "/usr/share/fonts/truetype/open-sans/OpenSans-CondBold.ttf", "/usr/share/fonts/truetype/font-awesome/fontawesome-webfont.ttf"};
constexpr int MeasuredSize = 512; // SDL_ttf measures in whole pixels: precise enough at this size

/// Measuring and drawing have separate fonts: changing the size makes SDL_ttf drop all glyphs that it has cached.
struct OpenFont {
    TTF_Font* font = nullptr;
    int pixels = 0;
};

struct State {
    std::array<OpenFont, std::size(FontFiles)> measuring, drawing; // indexed by Face
    std::array<bool, std::size(FontFiles)> isMissing{};
    std::unordered_map<uint64_t, float> advances;
    std::unordered_map<uint64_t, Glyph> glyphs;
    std::vector<uint8_t> atlas = std::vector<uint8_t>(size_t(AtlasSize) * AtlasSize);
    int x = 1, y = 1, line = 0;
    Rows changed{0, AtlasSize - 1};
    bool isFull = false;
};

State& All() {
    static State& state = *new State();
    return state;
}

TTF_Font* Open(Face face, int pixels) {
    bool& isMissing = All().isMissing[size_t(face)];
    if (isMissing) return nullptr;
    if (!TTF_WasInit()) TTF_Init();
    const char* file = FontFiles[size_t(face)];
    TTF_Font* font = TTF_OpenFont(file, pixels);
    if (!font && face == Face::Narrow)
        font = TTF_OpenFont("/usr/share/fonts/truetype/open-sans/OpenSans-CondensedBold.ttf", pixels); // file name in newer versions of the package
    isMissing = !font;
    if (isMissing) Log::Error("There is no font {}: what is written with it can't be seen", file);
    else TTF_SetFontHinting(font, TTF_HINTING_LIGHT);
    return font;
}

/// Returns null if the font's file is missing: text in this font then takes no space, but the rest of the screen still works.
TTF_Font* Font(Face face, int pixels) {
    auto& [font, size] = (pixels == MeasuredSize ? All().measuring : All().drawing)[size_t(face)];
    if (!font) {
        font = Open(face, pixels);
        size = pixels;
    }
    if (font && std::exchange(size, pixels) != pixels) TTF_SetFontSize(font, pixels);
    return font;
}

/// Returns the character, or a question mark if the font lacks it.
uint32_t Known(TTF_Font* font, uint32_t codepoint) { return TTF_GlyphIsProvided32(font, codepoint) ? codepoint : '?'; }

/// Finds space in the glyph atlas, row by row. Returns false if it is full.
bool Reserve(int width, int height) {
    State& state = All();
    if (state.x + width + 1 >= AtlasSize) {
        state.x = 1;
        state.y += state.line + 1;
        state.line = 0;
    }
    if (state.y + height + 1 >= AtlasSize) {
        state.isFull = true;
        return false;
    }
    state.line = std::max(state.line, height);
    return true;
}

Glyph Draw(TTF_Font* font, uint32_t codepoint) {
    State& state = All();
    Glyph glyph;
    int left = 0, right = 0, bottom = 0, top = 0;
    TTF_GlyphMetrics32(font, codepoint, &left, &right, &bottom, &top, nullptr);
    SDL_Surface* picture = right > left && top > bottom ? TTF_RenderGlyph32_Blended(font, codepoint, {255, 255, 255, 255}) : nullptr;
    if (!picture) return glyph;
    // SDL_ttf draws the glyph into an image as high as the font. Only the glyph's own rectangle is copied, with an empty border.
    const int fieldLeft = std::min(left, 0), fieldTop = TTF_FontAscent(font);
    const int x0 = std::max(0, left - fieldLeft - 1), y0 = std::max(0, fieldTop - top - 1);
    const int width = std::min(picture->w - x0, right - left + 2), height = std::min(picture->h - y0, top - bottom + 2);
    if (width > 0 && height > 0 && Reserve(width, height)) {
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                state.atlas[size_t(state.y + y) * AtlasSize + size_t(state.x + x)] =
                    static_cast<const uint8_t*>(picture->pixels)[(y0 + y) * picture->pitch + (x0 + x) * 4 + 3];
        constexpr float texel = 1.0f / AtlasSize;
        glyph = {float(x0 + fieldLeft),
                 float(fieldTop - y0 - height),
                 float(width),
                 float(height),
                 float(state.x) * texel,
                 float(state.y) * texel,
                 float(state.x + width) * texel,
                 float(state.y + height) * texel};
        state.changed = {std::min(state.changed.first, state.y), std::max(state.changed.last, state.y + height)};
        state.x += width + 1;
    }
    SDL_FreeSurface(picture);
    return glyph;
}
}

float Advance(Face face, uint32_t codepoint) {
    const auto [known, isNew] = All().advances.try_emplace(uint64_t(face) << 32 | codepoint);
    if (TTF_Font* font = isNew ? Font(face, MeasuredSize) : nullptr) {
        int advance = 0;
        TTF_GlyphMetrics32(font, Known(font, codepoint), nullptr, nullptr, nullptr, nullptr, &advance);
        known->second = float(advance) / MeasuredSize;
    }
    return known->second;
}

float Kerning(Face face, uint32_t left, uint32_t right) {
    TTF_Font* font = face == Face::Icon ? nullptr : Font(face, MeasuredSize);
    return font ? float(TTF_GetFontKerningSizeGlyphs32(font, left, right)) / MeasuredSize : 0;
}

const Glyph& Get(Face face, int pixels, uint32_t codepoint) {
    pixels = std::clamp(pixels, 6, LargestGlyph);
    const auto [known, isNew] = All().glyphs.try_emplace(uint64_t(face) << 48 | uint64_t(pixels) << 32 | codepoint);
    if (TTF_Font* font = isNew ? Font(face, pixels) : nullptr) known->second = Draw(font, Known(font, codepoint));
    return known->second;
}

void Tidy() {
    State& state = All();
    if (!state.isFull) return;
    state.glyphs.clear();
    std::ranges::fill(state.atlas, uint8_t(0));
    state.x = state.y = 1;
    state.line = 0;
    state.changed = {0, AtlasSize - 1};
    state.isFull = false;
}

bool AreFull() { return All().isFull; }

const std::vector<uint8_t>& Atlas() { return All().atlas; }
Rows TakeChangedRows() { return std::exchange(All().changed, {AtlasSize, -1}); }

uint32_t IconCodepoint(std::string_view name) {
    static const std::map<std::string, uint32_t, std::less<>> icons = [] {
        std::map<std::string, uint32_t, std::less<>> read;
        const auto text = Files::Read(Files::Assets() / "text" / "icons.txt");
        for (std::string_view rest = text ? std::string_view(*text) : std::string_view{}; !rest.empty();) {
            const std::string_view line = TakeBefore(rest, '\n');
            const auto space = line.rfind(' ');
            if (line.starts_with('|') || space == std::string_view::npos) continue;
            read.emplace(line.substr(0, space), uint32_t(std::stoul(std::string(line.substr(space + 1)), nullptr, 16)));
        }
        return read;
    }();
    const auto found = icons.find(name);
    return found == icons.end() ? 0 : found->second;
}

int CountCharacters(std::string_view text) {
    int count = 0;
    for (; !text.empty(); ++count) TakeCharacter(text);
    return count;
}

uint32_t ToUpper(uint32_t codepoint) {
    const auto isIn = [&](uint32_t first, uint32_t last) { return codepoint >= first && codepoint <= last; };
    if (isIn('a', 'z') || (isIn(0xE0, 0xFE) && codepoint != 0xF7) || isIn(0x430, 0x44F) || (isIn(0x3B1, 0x3C9) && codepoint != 0x3C2))
        return codepoint - 32;
    if (isIn(0x450, 0x45F)) return codepoint - 80;
    if (codepoint == 0x131) return 'I';
    // Here upper and lower case alternate. Upper case has odd code points in the first two ranges, and even ones in the others.
    if (isIn(0x139, 0x148) || isIn(0x179, 0x17E)) return codepoint - (codepoint % 2 == 0);
    return isIn(0x100, 0x137) || isIn(0x14A, 0x177) || isIn(0x48A, 0x4BF) ? codepoint - codepoint % 2 : codepoint;
}
}
