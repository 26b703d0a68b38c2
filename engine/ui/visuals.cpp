#include "engine/ui/visuals.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/store/json.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painter.h"

#include <algorithm>
#include <map>

COMPONENT(Box)
COMPONENT(Text)
COMPONENT(Image)
COMPONENT(Bar)
COMPONENT(Teeth)
COMPONENT(OpacityGroup)
COMPONENT(Mask)

namespace {
constexpr Color Oil = Color::Hex(0x06191E);
struct StyleFile {
    std::vector<Style> styles;
    FIELDS(styles)
};

Color Times(Color color, float alpha) { return color.WithAlpha(color.a * alpha); }
}

const Style& Style::Get(const std::string& name) {
    static const StyleFile file = [] {
        StyleFile read;
        Json::ReadAsset("config/styles.json", read);
        if (read.styles.empty()) read.styles.emplace_back();
        return read;
    }();
    const auto found = std::ranges::find(file.styles, name, &Style::name);
    if (found != file.styles.end()) return *found;
    static std::vector<std::string> told;
    if (std::ranges::find(told, name) == told.end()) {
        told.push_back(name);
        Log::Error("config/styles.json has no style \"{}\"", name);
    }
    return file.styles.front();
}

void Box::Paint(Painter& painter) const {
    const Style& look = Style::Get(style);
    const Color top = Times(fill.value_or(look.fill), alpha), below = Times(fillBelow ? *fillBelow : fill ? *fill : look.fillBelow.value_or(look.fill), alpha);
    const float w = Width(), h = Height(), down = isPressed && lip > 2 ? lip - 2 : 0;
    if (lip > 0) painter.Box({0, -lip, w, h - down + (down > 0 ? 0 : 0)}, radius, Times(look.lip, alpha));
    const Rect face{0, -down, w, h};
    const std::optional<Color> line = edgeColor ? edgeColor : look.edge;
    if (edge > 0 && line) {
        painter.Box(face, radius, *line);
        painter.Box({edge, edge - down, w - 2 * edge, h - 2 * edge}, std::max(0.0f, radius - edge), top, below);
    } else {
        painter.Box(face, radius, top, below);
    }
}

bool Box::GetAnimated(AnimatedProperty property, Color& value) const {
    if (property == AnimatedProperty::Color) value = fill.value_or(Style::Get(style).fill);
    else return Widget::GetAnimated(property, value);
    return true;
}
bool Box::SetAnimated(AnimatedProperty property, const Color& value) {
    if (property == AnimatedProperty::Color) fill = value;
    else return Widget::SetAnimated(property, value);
    return true;
}

// Text

void Text::SetText(std::string value) { text = std::move(value); }

std::vector<Text::Run> Text::Parse() const {
    std::vector<Run> runs;
    std::vector<Run> looks = {{face, 1, std::nullopt, {}, {}}};
    const bool upper = isUpper || face == Face::Display;
    std::string_view rest = text;
    const auto add = [&](std::string_view part) {
        if (part.empty()) return;
        Run run = looks.back();
        // Units of time stay small: in capitals "6 S" would read 65.
        run.letters = Fonts::Letters(upper ? Fonts::ToUpper(part) : std::string(part));
        runs.push_back(std::move(run));
    };
    while (!rest.empty()) {
        const auto open = rest.find('<');
        add(rest.substr(0, open));
        if (open == std::string_view::npos) break;
        rest.remove_prefix(open);
        const auto close = rest.find('>');
        const std::string_view tag = close == std::string_view::npos ? std::string_view{} : rest.substr(1, close - 1);
        Run look = looks.back();
        Color read;
        if (tag.starts_with("color=") && ParseValue(read, tag.substr(6))) {
            look.color = read;
            looks.push_back(look);
        } else if (tag.starts_with("size=") && ParseFloat(tag.substr(5))) {
            look.size = *ParseFloat(tag.substr(5)) / fontSize;
            looks.push_back(look);
        } else if (tag == "b") {
            look.face = Face::Display;
            looks.push_back(look);
        } else if (tag.starts_with("link=")) {
            look.link = tag.substr(5);
            looks.push_back(look);
        } else if (tag.starts_with("icon=")) {
            look.face = Face::Icon;
            if (const uint32_t letter = Fonts::IconLetter(tag.substr(5))) {
                look.letters = {letter};
                runs.push_back(look);
            }
        } else if (tag == "/color" || tag == "/size" || tag == "/b" || tag == "/link") {
            if (looks.size() > 1) looks.pop_back();
        } else { // a smaller-than sign, not a tag
            add(rest.substr(0, 1));
            rest.remove_prefix(1);
            continue;
        }
        rest.remove_prefix(close + 1);
    }
    return runs;
}

namespace {
float Measure(Face face, float size, std::span<const uint32_t> letters) {
    const int pixels = std::max(6, int(std::lround(size * Canvas::Scale())));
    float width = 0;
    for (const uint32_t letter : letters) width += Fonts::Get(face, pixels, letter).advance;
    return width * size / float(pixels);
}
}

const Text::Setting& Text::Set(float width, float height) const {
    Setting& set = height > 0 ? _set : _measured;
    const float scale = Canvas::Scale();
    if (set.text == text && set.width == width && set.height == height && set.scale == scale) return set;
    set = {text, width, height, scale, 0, 0, 0, {}};
    const std::vector<Run> runs = Parse();
    const auto lay = [&](float size, float room) {
        set.size = size;
        set.lines.assign(1, {});
        set.wide = 0;
        float x = 0;
        const auto push = [&](const Run& run, std::span<const uint32_t> letters, float w) {
            Line& line = set.lines.back();
            if (!line.empty() && line.back().face == run.face && line.back().size == run.size && line.back().color == run.color && line.back().link == run.link)
                line.back().letters.insert(line.back().letters.end(), letters.begin(), letters.end());
            else {
                line.push_back(run);
                line.back().letters.assign(letters.begin(), letters.end());
                line.back().width = 0;
            }
            line.back().width += w;
            x += w;
            set.wide = std::max(set.wide, x);
        };
        for (const Run& run : runs) {
            const std::span<const uint32_t> all = run.letters;
            for (size_t i = 0; i < all.size();) { // word by word
                if (all[i] == '\n') {
                    set.lines.emplace_back();
                    x = 0;
                    ++i;
                    continue;
                }
                size_t end = i;
                while (end < all.size() && all[end] != ' ' && all[end] != '\n') ++end;
                const float word = Measure(run.face, size * run.size, all.subspan(i, end - i));
                if (room > 0 && x > 0 && x + word > room + 0.5f) {
                    set.lines.emplace_back();
                    x = 0;
                }
                while (end < all.size() && all[end] == ' ') ++end;
                push(run, all.subspan(i, end - i), Measure(run.face, size * run.size, all.subspan(i, end - i)));
                i = end;
            }
        }
        set.high = float(set.lines.size()) * size * 1.2f;
    };
    lay(fontSize, lines == 1 ? 0 : 0);
    if (width > 0 && set.wide > width) {
        const float shrunk = std::max(0.7f, width / set.wide);
        if (lines == 0) lay(fontSize, width);
        else if (lines == 1 || set.wide * shrunk <= width + 0.5f) lay(fontSize * (lines == 1 ? width / set.wide : shrunk), 0);
        else
            for (float size = fontSize; size > fontSize * 0.4f; size *= 0.94f) {
                lay(size, width);
                if (int(set.lines.size()) <= lines && set.wide <= width + 1 && (height <= 0 || set.high <= height + size * 0.3f)) break;
            }
    }
    return set;
}

Vec2 Text::PreferredSize(float width) const {
    const Setting& set = Set(width, 0);
    return {set.wide, std::max(set.high, fontSize * 1.2f)};
}

void Text::PaintLines(Painter& painter, const Setting& setting, Vec2 shift, const Color* only) const {
    Color plain = color.value_or(Color::Hex(0xFFF0D2));
    if (!color)
        if (const auto* box = GetInParents<Box>()) plain = Style::Get(box->style).text;
    float y = Height() / 2 + setting.high / 2;
    for (const Line& line : setting.lines) {
        float wide = 0;
        for (const Run& run : line) wide += run.width;
        float x = align < 0 ? 0 : align > 0 ? Width() - wide : (Width() - wide) / 2;
        const float base = y - setting.size * 0.6f - setting.size * 0.36f; // capitals stand in the middle of the line
        for (const Run& run : line) {
            const float lift = run.face == Face::Icon ? -setting.size * 0.02f : 0;
            painter.Letters(Vec2{x, base + lift} + shift, run.face, setting.size * run.size, run.letters, only ? *only : run.color.value_or(plain));
            x += run.width;
        }
        y -= setting.size * 1.2f;
    }
}

void Text::Paint(Painter& painter) const {
    if (text.empty()) return;
    const Setting& setting = Set(Width(), std::max(Height(), 1.0f));
    if (outline > 0)
        for (int i = 0; i < 8; ++i) {
            const float angle = Pi / 4 * float(i);
            PaintLines(painter, setting, {std::cos(angle) * outline, std::sin(angle) * outline}, &Oil);
        }
    if (shadow > 0) PaintLines(painter, setting, {0, -shadow}, &Oil);
    PaintLines(painter, setting, {}, nullptr);
}

std::string Text::LinkAt(Vec2 point) const {
    const Vec2 local = Place().Inverse() * point;
    const Setting& setting = Set(Width(), std::max(Height(), 1.0f));
    float y = Height() / 2 + setting.high / 2;
    for (const Line& line : setting.lines) {
        float wide = 0;
        for (const Run& run : line) wide += run.width;
        float x = align < 0 ? 0 : align > 0 ? Width() - wide : (Width() - wide) / 2;
        for (const Run& run : line) {
            if (local.y <= y && local.y > y - setting.size * 1.2f && local.x >= x && local.x < x + run.width) return run.link;
            x += run.width;
        }
        y -= setting.size * 1.2f;
    }
    return {};
}

bool Text::GetAnimated(AnimatedProperty property, Color& value) const {
    if (property != AnimatedProperty::Color) return Widget::GetAnimated(property, value);
    value = color.value_or(Color::Hex(0xFFF0D2));
    return true;
}
bool Text::SetAnimated(AnimatedProperty property, const Color& value) {
    if (property != AnimatedProperty::Color) return Widget::SetAnimated(property, value);
    color = value;
    return true;
}

// Pictures

namespace {
std::function<std::shared_ptr<RenderTarget>(const std::string&)> source;
std::map<std::string, std::shared_ptr<RenderTarget>, std::less<>> pictures;

unsigned TextureOf(const std::string& name) {
    const auto found = pictures.find(name);
    if (found != pictures.end()) return found->second ? found->second->Texture() : 0;
    auto made = source ? source(name) : nullptr;
    return (pictures[name] = std::move(made)) ? pictures[name]->Texture() : 0;
}
}

void Image::SetSource(std::function<std::shared_ptr<RenderTarget>(const std::string&)> value) {
    source = std::move(value);
    pictures.clear();
}

void Image::Paint(Painter& painter) const {
    if (picture.empty() || fill <= 0) return;
    const float w = Width(), h = Height();
    const bool cut = fill < 1 && !isRadial;
    if (cut) painter.PushClip(isUpward ? Rect{0, 0, w, h * fill} : Rect{0, 0, w * fill, h});
    if (picture.starts_with("icon:")) {
        Color tint = color.value_or(Color::Hex(0xFFF0D2));
        if (!color)
            if (const auto* box = GetInParents<Box>()) tint = Style::Get(box->style).text;
        const uint32_t letter = Fonts::IconLetter(std::string_view(picture).substr(5));
        const float size = std::min(w, h), wide = letter ? Measure(Face::Icon, size, std::span(&letter, 1)) : 0;
        if (letter) painter.Letters({(w - wide) / 2, h / 2 - size * 0.36f}, Face::Icon, size, std::span(&letter, 1), tint);
    } else if (picture == "pie" || isRadial) {
        painter.Pie({0, 0, w, h}, fill, color.value_or(Color{}));
    } else if (const unsigned texture = TextureOf(picture)) {
        painter.Picture({0, 0, w, h}, texture, color.value_or(Color{}));
    } else {
        painter.Box({0, 0, w, h}, 12, Color::Hex(0x184D58, 0.6f));
        const auto letters = Fonts::Letters(picture);
        const float size = std::min(28.0f, w / std::max(4.0f, float(letters.size()) * 0.6f));
        painter.Letters({(w - Measure(Face::Narrow, size, letters)) / 2, h / 2 - size * 0.3f}, Face::Narrow, size, letters, Color::Hex(0xA8CAC9));
    }
    if (cut) painter.PopClip();
}

bool Image::GetAnimated(AnimatedProperty property, Color& value) const {
    if (property == AnimatedProperty::Color) value = color.value_or(Color{});
    else if (property == AnimatedProperty::Fill) value = {fill, 0, 0, 0};
    else return Widget::GetAnimated(property, value);
    return true;
}
bool Image::SetAnimated(AnimatedProperty property, const Color& value) {
    if (property == AnimatedProperty::Color) color = value;
    else if (property == AnimatedProperty::Fill) SetFill(value.r);
    else return Widget::SetAnimated(property, value);
    return true;
}

void Bar::Paint(Painter& painter) const {
    const float w = Width(), h = Height();
    painter.Box({0, 0, w, h}, h / 2, track);
    const auto part = [&](float share, Color paint) {
        if (share > 0) painter.Box({0, 0, std::max(h, w * Clamp01(share)), h}, h / 2, paint);
    };
    if (second) part(*second, secondColor);
    part(value, color);
}

bool Bar::GetAnimated(AnimatedProperty property, Color& out) const {
    if (property == AnimatedProperty::Color) out = color;
    else if (property == AnimatedProperty::Fill) out = {value, 0, 0, 0};
    else return Widget::GetAnimated(property, out);
    return true;
}
bool Bar::SetAnimated(AnimatedProperty property, const Color& in) {
    if (property == AnimatedProperty::Color) color = in;
    else if (property == AnimatedProperty::Fill) SetValue(in.r);
    else return Widget::SetAnimated(property, in);
    return true;
}

void Teeth::Paint(Painter& painter) const {
    const float step = tooth * 0.86f, half = tooth * 0.43f, length = tooth * 0.62f;
    const int count = std::max(1, int(Width() / step));
    float x = (Width() - float(count) * step) / 2 + half;
    for (int i = 0; i < count; ++i, x += step) {
        if (pointsUp) painter.Triangle({x - half, 0}, {x + half, 0}, {x, length}, color);
        else painter.Triangle({x - half, Height()}, {x + half, Height()}, {x, Height() - length}, color);
    }
}

bool OpacityGroup::GetAnimated(AnimatedProperty property, Color& value) const {
    switch (property) {
    case AnimatedProperty::Opacity: value = {opacity, 0, 0, 0}; return true;
    case AnimatedProperty::Touchable: value = {float(isTouchable), 0, 0, 0}; return true;
    case AnimatedProperty::Interactable: value = {float(isInteractable), 0, 0, 0}; return true;
    default: return false;
    }
}
bool OpacityGroup::SetAnimated(AnimatedProperty property, const Color& value) {
    switch (property) {
    case AnimatedProperty::Opacity: opacity = value.r; return true;
    case AnimatedProperty::Touchable: isTouchable = value.r > 0.5f; return true;
    case AnimatedProperty::Interactable: isInteractable = value.r > 0.5f; return true;
    default: return false;
    }
}
