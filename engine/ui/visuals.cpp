#include "engine/ui/visuals.h"

#include "engine/core/log.h"
#include "engine/render/renderer.h"
#include "engine/scene/time.h"
#include "engine/store/json.h"
#include "engine/ui/model_pictures.h"

#include <algorithm>
#include <cmath>
#include <map>

COMPONENT(Box)
COMPONENT(Image)
COMPONENT(Bar)
COMPONENT(Teeth)
COMPONENT(OpacityGroup)
COMPONENT(Mask)

namespace {
struct StyleFile {
    std::vector<Style> styles;
    FIELDS(styles)
};

Color Times(Color color, float alpha) { return color.WithAlpha(color.a * alpha); }
Color Lighter(Color color) { return Lerp(color, Color().WithAlpha(color.a), 0.14f); }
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
    static std::vector<std::string> reported;
    if (std::ranges::find(reported, name) == reported.end()) {
        reported.push_back(name);
        Log::Error("config/styles.json has no style \"{}\"", name);
    }
    return file.styles.front();
}

const Style& Box::GetStyle() const {
    if (!_known || _known->name != style) _known = &Style::Get(style);
    return *_known;
}

void Box::Paint(Painter& painter) const {
    const Style& look = GetStyle();
    Color top = fill.value_or(look.fill), bottom = fillBelow ? *fillBelow : fill ? *fill : look.fillBelow.value_or(look.fill);
    if (isUnderMouse) top = Lighter(top), bottom = Lighter(bottom);
    Painter::BoxStyle face{Times(top, alpha), Times(bottom, alpha), radius, 0, {}, corners};
    if (const auto& line = edgeColor ? edgeColor : look.edge; edge > 0 && line) {
        face.edge = edge;
        face.edgeColor = *line;
    }
    if (lip > 0) {
        const Color shade = Times(look.lip, alpha);
        const bool isSolid = ShownOpacity() >= 1 && std::min({face.topColor.a, face.bottomColor.a, face.edge > 0 ? face.edgeColor.a : 1}) >= 1;
        const float seen = isSolid ? lip + 2 * radius : Height(); // an opaque box hides the rest of the raised edge behind it
        painter.Box({0, -lip, Width(), std::min(seen, Height())}, {shade, shade, radius, 0, {}, corners});
    }
    painter.Box({0, -PressOffset(), Width(), Height()}, face);
}

bool Box::Animate(AnimatedProperty property, AnimatedValue& value) {
    return property == AnimatedProperty::Color ? value.Take(fill, GetStyle().fill) : Widget::Animate(property, value);
}

namespace {
std::function<std::shared_ptr<RenderTarget>(const std::string&)> source;
std::map<std::string, std::shared_ptr<RenderTarget>, std::less<>> pictures;
int revision = 0; // incremented when `source` changes
}

void Image::SetSource(std::function<std::shared_ptr<RenderTarget>(const std::string&)> value) {
    source = std::move(value);
    pictures.clear();
    ++revision;
}

bool Image::IsDrawn() const {
    if (picture.empty() || !Object().IsActive() || !Renderer::IsRunning()) return true;
    return _known.name == picture && (!_known.target || _known.target->Texture() != 0);
}

void Image::Paint(Painter& painter) const {
    if (picture.empty() || fill <= 0) return;
    const auto isLost = [](const auto& target) { return target && target->HasLostContents(); };
    if (_known.name != picture || _known.revision != revision || isLost(_known.target)) {
        _known = {picture, revision, 0, nullptr};
        if (picture.starts_with("icon:")) _known.icon = Fonts::IconCodepoint(std::string_view(picture).substr(5));
        else if (IsModel())
            _known.target = ModelPictures::Get(std::string_view(picture).substr(6),
                                               picture.starts_with("front:") ? ModelPictures::View::Front : ModelPictures::View::Side,
                                               std::min(Width(), Height()) > 300);
        else if (picture != "disc" && picture != "box") {
            const auto [made, isNew] = pictures.try_emplace(picture);
            if (source && (isNew || isLost(made->second))) made->second = source(picture);
            _known.target = made->second;
        }
    }
    const float w = Width(), h = Height(), turn = isRadial ? fill : 1;
    const Painter::Clip whole = painter.GetClip();
    if (fill < 1 && !isRadial) painter.SetClip(painter.Cut(isUpward ? Rect{0, 0, w, h * fill} : Rect{0, 0, w * fill, h}));
    if (_known.icon) {
        const float size = std::min(w, h);
        painter.Character({(w - Fonts::Advance(Face::Icon, _known.icon) * size) / 2, (h - Fonts::CapitalHeight * size) / 2}, Face::Icon, size,
                          _known.icon, color.value_or(InheritedColor()), turn);
    } else if (picture == "disc" || picture == "box") {
        painter.Box({0, 0, w, h}, {color.value_or(InheritedColor()),
                                   color.value_or(InheritedColor()),
                                   picture == "disc" ? std::min(w, h) / 2 : 0,
                                   0,
                                   {},
                                   Corners::All,
                                   turn});
    } else if (_known.target && _known.target->Texture()) {
        const float size = std::min(w, h); // images of models are square
        const Rect area = IsModel() ? Rect{(w - size) / 2, (h - size) / 2, size, size} : Rect{0, 0, w, h};
        painter.Picture(area, _known.target->Texture(), color.value_or(Color{}), turn);
    } else if (!_known.target) {
        PaintName(painter);
    }
    painter.SetClip(whole);
}

void Image::PaintName(Painter& painter) const {
    painter.Box({0, 0, Width(), Height()}, 12, Color::Hex(0x184D58, 0.6f));
    const auto width = [&](uint8_t character) { return Fonts::Advance(Face::Narrow, character); };
    float wide = 0;
    for (const char character : picture) wide += width(uint8_t(character));
    const float size = std::min(28.0f, Width() * 0.9f / std::max(wide, 1.0f));
    Vec2 pen{(Width() - wide * size) / 2, (Height() - Fonts::CapitalHeight * size) / 2};
    for (const char character : picture) {
        painter.Character(pen, Face::Narrow, size, uint8_t(character), Color::Hex(0xA8CAC9));
        pen.x += width(uint8_t(character)) * size;
    }
}

bool Image::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Color: return value.Take(color, picture.starts_with("icon:") ? InheritedColor() : Color{});
    case AnimatedProperty::Fill: return value.TakeFraction(fill);
    default: return Widget::Animate(property, value);
    }
}

void Bar::OnFrame() {
    if (!_hasShown || glide <= 0 || ShownOpacity() <= 0) { // the bar wasn't visible before, so don't animate
        _shown = _from = _to = value;
        _time = glide;
        _hasShown = true;
    } else if (value != _to) {
        _from = _shown;
        _to = value;
        _time = 0;
    }
    if (_shown == _to) return;
    _time += Time::RealDelta();
    const float left = 1 - Clamp01(_time / glide);
    _shown = _to + (_from - _to) * left * left * left;
}

void Bar::Paint(Painter& painter) const {
    const float w = Width(), h = Height();
    painter.Box({0, 0, w, h}, h / 2, track);
    const auto part = [&](float fraction, Color paint) {
        const float high = h - 2 * edge;
        if (fraction > 0) painter.Box({edge, edge, std::max(high, (w - 2 * edge) * Clamp01(fraction)), high}, high / 2, paint);
    };
    if (second) part(*second, secondColor);
    part(_hasShown ? _shown : value, color);
}

bool Bar::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Color: return value.Take(color);
    case AnimatedProperty::Fill: return value.TakeFraction(this->value);
    default: return Widget::Animate(property, value);
    }
}

namespace {
constexpr float Wide = 0.86f, Long = 0.78f; // width and length of a tooth, as fractions of its size
constexpr float Rooted = 0.06f;             // fraction of a tooth that the jaw hides
constexpr float Apart = 0.94f;              // distance between separate teeth, as a fraction of their size
constexpr float Margin = 28;                // units left free at each end of a row of teeth, for a window's rounded corners
}

void Teeth::PaintJaw(Painter& painter, float left, float right, float y, float tooth, bool pointsUp, bool isFull, Color color) {
    const float step = tooth * Wide, width = right - left, high = tooth * Long, root = tooth * Rooted;
    const int count = isFull ? 2 * int(std::ceil(width / step / 2)) : std::max(1, int((width - 2 * Margin) / step));
    const Painter::Clip whole = painter.GetClip();
    painter.SetClip(painter.Cut({left, pointsUp ? y : y - high, width, high}));
    float x = (left + right - float(count) * step) / 2;
    for (int i = 0; i < count; ++i, x += step) painter.Tooth({x, pointsUp ? y - root : y + root - high, step, high}, pointsUp, color);
    painter.SetClip(whole);
}

void Teeth::Paint(Painter& painter) const {
    if (count == 0) {
        PaintJaw(painter, 0, Width(), pointsUp ? 0 : Height(), tooth, pointsUp, isFull, color);
        return;
    }
    const float step = tooth * Apart, high = tooth * Long;
    float x = (Width() - float(count) * step + step - tooth * Wide) / 2;
    for (int i = 0; i < count; ++i, x += step) painter.Tooth({x, (Height() - high) / 2, tooth * Wide, high}, pointsUp, color);
}

Vec2 Teeth::Measure(float width) const { return count == 0 ? Widget::Measure(width) : Vec2{float(count) * tooth * Apart, size.y}; }

bool OpacityGroup::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Opacity: return value.Take(opacity);
    case AnimatedProperty::Touchable: return value.Take(isTouchable);
    default: return false;
    }
}
