#include "engine/ui/text_widget.h"

#include "engine/core/text.h"
#include "engine/ui/painter.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <string_view>

COMPONENT(Text)

namespace {
constexpr Color Oil = Color::Hex(0x06191E);
constexpr float LineHeight = 1.2f;
constexpr float ThinGap = 0.2f, IconGap = 0.36f; // fractions of the font size
constexpr uint32_t SharpS = 0xDF, SoftHyphen = 0xAD, Hyphen = '-';
constexpr float Shrunk = 0.7f, Smallest = 0.4f;

bool IsDigit(uint32_t codepoint) { return codepoint >= '0' && codepoint <= '9'; }
bool IsLetter(uint32_t codepoint) { return (codepoint | 32) - 'a' < 26 || codepoint >= 0xC0; }
/// True for the units of seconds, minutes, hours and days, Latin and Cyrillic. They stay lower case, since "6 S" would look like 65.
bool IsUnit(uint32_t codepoint) {
    constexpr uint32_t Units[] = {'s', 'm', 'h', 'd', 0x441, 0x43C, 0x447, 0x434};
    return std::ranges::find(Units, codepoint) != std::end(Units);
}
}

/// Turns a text into positioned glyphs.
class Typesetter {
public:
    explicit Typesetter(Text::Layout& layout) : _layout(layout), _source(layout.source) {
        _layout.glyphs.clear();
        _layout.styles.clear();
        Read();
        Capitals();
        Advances();
        Fit();
        Align();
    }

private:
    struct Piece {
        uint32_t codepoint;
        Face face;
        float scale; // relative to the font size
        int style;
        float before = 0, advance = 0; // space before the glyph and width of the glyph, as fractions of the font size
    };
    struct Line {
        size_t first, end;
        float width, scale;
    };
    struct Open {
        Face face;
        float scale;
        int style;
    };

    void Read() {
        _open.assign(1, {_source.face, 1, 0});
        _pieces.clear();
        _layout.styles.assign(1, {});
        std::string_view rest = _source.text;
        while (!rest.empty()) {
            const auto start = _source.hasTags ? rest.find('<') : std::string_view::npos;
            Add(rest.substr(0, start));
            if (start == std::string_view::npos) return;
            rest.remove_prefix(start);
            const auto end = rest.find('>');
            if (end != std::string_view::npos && Tag(rest.substr(1, end - 1))) {
                rest.remove_prefix(end + 1);
            } else { // not a tag, but a less-than sign
                Add(rest.substr(0, 1));
                rest.remove_prefix(1);
            }
        }
    }

    void Add(std::string_view part) {
        const Open& open = _open.back();
        while (!part.empty()) {
            uint32_t codepoint = TakeCharacter(part);
            if (codepoint == SharpS && open.face == Face::Display) { // has no capital letter: becomes SS
                codepoint = 'S';
                _pieces.push_back({codepoint, open.face, open.scale, open.style});
            }
            _pieces.push_back({codepoint, open.face, open.scale, open.style});
        }
    }

    bool Tag(std::string_view tag) {
        Open open = _open.back();
        if (tag == "/color" || tag == "/size" || tag == "/b" || tag == "/link") {
            if (_open.size() > 1) _open.pop_back();
            return true;
        }
        if (tag.starts_with("icon=")) {
            const uint32_t icon = Fonts::IconCodepoint(tag.substr(5));
            if (icon) _pieces.push_back({icon, Face::Icon, open.scale, open.style});
            return icon != 0;
        }
        if (tag.starts_with("color=") || tag.starts_with("link=")) {
            Text::TextStyle style = _layout.styles[size_t(open.style)];
            Color color;
            if (tag[0] == 'l') style.link = tag.substr(5);
            else if (ParseValue(color, tag.substr(6))) style.color = color;
            else return false;
            open.style = int(_layout.styles.size());
            _layout.styles.push_back(std::move(style));
        } else if (const auto size = tag.starts_with("size=") ? ParseFloat(tag.substr(5)) : std::nullopt; size && *size > 0) {
            open.scale = *size / _source.fontSize;
        } else if (tag == "b") {
            open.face = Face::Display;
        } else {
            return false;
        }
        _open.push_back(open);
        return true;
    }

    void Capitals() {
        for (size_t i = 0; i < _pieces.size(); ++i) {
            Piece& piece = _pieces[i];
            if (piece.face != Face::Display) continue;
            const auto at = [&](size_t index) { return index < _pieces.size() ? _pieces[index].codepoint : 0; };
            const bool afterNumber = i > 0 && (IsDigit(at(i - 1)) || (i > 1 && at(i - 1) == ' ' && IsDigit(at(i - 2))));
            if (afterNumber && IsUnit(piece.codepoint) && !IsLetter(at(i + 1))) continue;
            piece.codepoint = Fonts::ToUpper(piece.codepoint);
        }
    }

    void Advances() {
        for (size_t i = 0; i < _pieces.size(); ++i) {
            Piece& piece = _pieces[i];
            if (piece.codepoint == '\n') continue;
            piece.advance = Fonts::Advance(piece.face, piece.codepoint == SoftHyphen ? Hyphen : piece.codepoint) * piece.scale;
            if (i == 0) continue;
            const Piece& last = _pieces[i - 1];
            if (last.face == Face::Icon && piece.codepoint == ' ') piece.advance = IconGap * piece.scale;
            else if (last.face == Face::Icon && piece.face != Face::Icon) piece.before = 0.08f * piece.scale;
            else if (last.face == piece.face && last.codepoint != '\n')
                piece.before = Fonts::Kerning(piece.face, last.codepoint, piece.codepoint) * piece.scale;
            if (_source.partsThousands && IsDigit(last.codepoint) && IsDigit(piece.codepoint) && DigitsFrom(i) % 3 == 0)
                piece.before += ThinGap * piece.scale;
        }
    }

    int DigitsFrom(size_t index) const {
        int count = 0;
        while (index < _pieces.size() && IsDigit(_pieces[index].codepoint)) ++index, ++count;
        return count;
    }

    /// Breaks lines at spaces and soft hyphens so that none is wider than `room` times the font size. 0 allows any width.
    void Break(float room) {
        _lines.assign(1, {0, 0, 0, 1});
        float x = 0, widthAtBlank = 0;
        size_t blank = SIZE_MAX;
        for (size_t i = 0; i < _pieces.size(); ++i) {
            const Piece& piece = _pieces[i];
            Line& line = _lines.back();
            if (piece.codepoint == '\n') {
                line.end = i;
                _lines.push_back({i + 1, i + 1, 0, 1});
                x = 0;
                blank = SIZE_MAX;
                continue;
            }
            if (piece.codepoint == ' ') {
                widthAtBlank = line.width;
                blank = i;
                x += piece.before + piece.advance;
                continue;
            }
            if (piece.codepoint == SoftHyphen) {
                if (x + piece.advance > room) continue;
                widthAtBlank = x + piece.advance;
                blank = i;
                continue;
            }
            x += (i > line.first ? piece.before : 0) + piece.advance;
            if (room > 0 && x > room && blank != SIZE_MAX && blank >= line.first) {
                line.end = blank + (_pieces[blank].codepoint == SoftHyphen);
                line.width = widthAtBlank;
                _lines.push_back({blank + 1, blank + 1, 0, 1});
                i = blank; // moves the word to the next line
                blank = SIZE_MAX;
                x = 0;
                continue;
            }
            line.width = x;
        }
        _lines.back().end = _pieces.size();
        _layout.size = {};
        for (Line& line : _lines) {
            for (size_t i = line.first; i < line.end; ++i) line.scale = std::max(line.scale, _pieces[i].scale);
            _layout.size = {std::max(_layout.size.x, line.width), _layout.size.y + line.scale * LineHeight};
        }
    }

    void Fit() {
        const float width = _source.width, height = _source.height;
        const int most = _source.lines;
        _size = _source.fontSize;
        const bool breaksFirst = most == 0 || most > 2;
        Break(breaksFirst && width > 0 ? width / _size : 0);
        const auto fits = [&] {
            return _layout.size.x * _size <= width + 0.5f && (most == 0 || int(_lines.size()) <= most) &&
                   (most == 0 || height <= 0 || _layout.size.y * _size <= height * 1.1f);
        };
        if (width > 0 && !fits()) {
            const float scale = width / std::max(_layout.size.x * _size, 1e-3f);
            if (!breaksFirst && (most == 1 || scale >= Shrunk)) {
                _size *= std::min(1.0f, scale);
            } else {
                for (; _size > _source.fontSize * Smallest; _size *= 0.96f) {
                    Break(width / _size);
                    if (fits()) break;
                }
            }
        }
        if ((_source.align == 0 || most > 0) && _lines.size() > 1) Balance();
        _layout.size *= _size;
    }

    /// Makes all lines about equally long, so that none is left with a single word.
    void Balance() {
        const size_t count = _lines.size();
        const float widest = _layout.size.x;
        float narrow = 0, wide = widest;
        for (int step = 0; step < 7; ++step) {
            const float room = (narrow + wide) / 2;
            Break(room);
            // With less room, a text usually has more lines. But if a hyphen no longer fits, its word stays whole, and there can be
            // fewer or wider lines.
            (_lines.size() != count || _layout.size.x > widest ? narrow : wide) = room;
        }
        Break(wide);
    }

    void Align() {
        const float width = _source.width > 0 ? _source.width : _layout.size.x, height = _source.height > 0 ? _source.height : _layout.size.y;
        const auto inset = [](int align, float room) { return align < 0 ? 0 : align > 0 ? room : room / 2; };
        float y = inset(_source.alignUp, height - _layout.size.y) + _layout.size.y;
        for (const Line& line : _lines) {
            float x = inset(_source.align, width - line.width * _size);
            const float high = line.scale * LineHeight * _size, base = y - high / 2 - Fonts::CapitalHeight / 2 * line.scale * _size;
            for (size_t i = line.first; i < line.end; ++i) {
                const Piece& piece = _pieces[i];
                const bool isHyphen = piece.codepoint == SoftHyphen;
                if (isHyphen && i + 1 < line.end) continue; // only shown at the end of a line
                if (i > line.first) x += piece.before * _size;
                if (piece.codepoint != ' ')
                    _layout.glyphs.push_back({isHyphen ? Hyphen : piece.codepoint, piece.face, piece.scale * _size, {x, base}, piece.style});
                x += piece.advance * _size;
            }
            y -= high;
        }
    }

    Text::Layout& _layout;
    const Text::Source& _source;
    float _size = 0;
    // Reused for all texts, so that a changing number allocates no memory.
    static inline std::vector<Open> _open;
    static inline std::vector<Piece> _pieces;
    static inline std::vector<Line> _lines;
};

bool Text::IsUpToDate(const Source& source, float width, float height) const {
    return source.width == width && source.height == height && source.fontSize == fontSize && source.face == face && source.align == align &&
           source.alignUp == alignUp && source.lines == lines && source.partsThousands == partsThousands && source.hasTags == _hasTags &&
           source.text == text;
}

const Text::Layout& Text::LayOut(Layout& layout, float width, float height) const {
    if (IsUpToDate(layout.source, width, height)) return layout;
    layout.source = {width, height, std::max(fontSize, 1.0f), face, align, alignUp, lines, partsThousands, _hasTags, text};
    const Typesetter work(layout);
    return layout;
}

Vec2 Text::Measure(float width) const {
    const Layout& layout = LayOut(_measured, widest > 0 && (width <= 0 || width > widest) ? widest : width, 0);
    return {layout.size.x, std::max(layout.size.y, fontSize * LineHeight)};
}

void Text::PaintGlyphs(Painter& painter, Vec2 shift, const Color* only) const {
    const Color plain = color.value_or(InheritedColor());
    const size_t seen = _shown.glyphs.size() - (hidesLast && !_shown.glyphs.empty() ? 1 : 0);
    for (const PlacedGlyph& glyph : std::span(_shown.glyphs).first(seen)) {
        const auto& own = _shown.styles[size_t(glyph.style)].color;
        painter.Character(glyph.pen + shift, glyph.face, glyph.size, glyph.codepoint, only ? *only : own ? *own : plain);
    }
}

void Text::Paint(Painter& painter) const {
    if (text.empty()) return;
    LayOut(_shown, Width(), Height());
    for (int i = 0; i < 8 && outline > 0; ++i)
        PaintGlyphs(painter, {std::cos(Pi / 4 * float(i)) * outline, std::sin(Pi / 4 * float(i)) * outline}, &Oil);
    if (shadow > 0) PaintGlyphs(painter, {0, -shadow}, &Oil);
    PaintGlyphs(painter, {}, nullptr);
}

std::string Text::LinkAt(Vec2 point) const {
    const Vec2 local = CanvasTransform().Inverse() * point;
    const Layout& layout = LayOut(_shown, Width(), Height());
    for (size_t i = 0; i < layout.glyphs.size(); ++i) {
        const PlacedGlyph& glyph = layout.glyphs[i];
        const float top = glyph.pen.y + glyph.size * 0.95f, right = glyph.pen.x + Fonts::Advance(glyph.face, glyph.codepoint) * glyph.size;
        const std::string& link = layout.styles[size_t(glyph.style)].link;
        // Within a link, each character's area extends to the next character, so that spaces can be clicked, too.
        const bool goesOn = i + 1 < layout.glyphs.size() && layout.glyphs[i + 1].pen.y == glyph.pen.y &&
                            layout.styles[size_t(layout.glyphs[i + 1].style)].link == link;
        if (!link.empty() && local.x >= glyph.pen.x && local.x < (goesOn ? layout.glyphs[i + 1].pen.x : right) &&
            local.y > glyph.pen.y - glyph.size * 0.25f && local.y < top)
            return link;
    }
    return {};
}

bool Text::Animate(AnimatedProperty property, AnimatedValue& value) {
    return property == AnimatedProperty::Color ? value.Take(color, InheritedColor()) : Widget::Animate(property, value);
}
