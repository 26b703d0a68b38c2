#include "engine/ui/effects.h"

#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painter.h"
#include "engine/ui/visuals.h"

#include <algorithm>
#include <cmath>

COMPONENT(ModelView)
COMPONENT(Shade)
COMPONENT(Jaws)
COMPONENT(CanvasParticles)

void ModelView::SetCamera(Camera* camera) {
    _camera = camera;
    _isDrawn = false;
    OnEnabled();
}

void ModelView::OnEnabled() {
    if (!_camera) return;
    if (!_target) _target = std::make_shared<RenderTarget>(8, 8);
    _camera->SetTarget(_target); // a camera with a target never draws to the screen
    const SceneObject* stand = _camera->Object().Parent();
    _light = stand ? stand->Find("Light") : nullptr;
}

void ModelView::Paint(Painter& painter) const {
    if (_camera && Renderer::IsRunning()) {
        const int width = std::max(1, int(Width() * Canvas::Scale())), height = std::max(1, int(Height() * Canvas::Scale()));
        if (!_target || _target->Width() != width || _target->Height() != height) {
            _target = std::make_shared<RenderTarget>(width, height);
            _isDrawn = false;
        }
        if (isLive || !_isDrawn || _target->HasLostContents()) {
            _camera->SetTarget(_target);
            if (_light) _light->SetActive(true);
            Renderer::DrawNow(*_camera);
            if (_light) _light->SetActive(false);
            _isDrawn = true;
        }
    }
    if (_target) painter.Picture({0, 0, Width(), Height()}, _target->Texture(), {});
}

Shade::Shade() {
    anchor = Anchor::Fill;
    isTouchable = true;
}

void Shade::OnEnabled() {
    if (!hole)
        if (SceneObject* child = Object().Find("Hole")) hole = child->Get<Widget>();
}

bool Shade::Contains(Vec2 point, Vec2 slack) const { return Widget::Contains(point, slack) && !(hole && hole->Contains(point)); }

void Shade::Paint(Painter& painter) const {
    const float w = Width(), h = Height();
    if (!hole) {
        painter.Box({0, 0, w, h}, 0, color);
        return;
    }
    const Affine toShade = CanvasTransform().Inverse() * hole->CanvasTransform();
    const Vec2 low = toShade * Vec2{}, high = toShade * Vec2{hole->Width(), hole->Height()};
    painter.Outside({0, 0, w, h}, {low.x, low.y, high.x - low.x, high.y - low.y}, holeRadius, color);
}

void Jaws::Paint(Painter& painter) const {
    const float center = Height() / 2, down = Lerp(lower, center, bite), up = Height() - Lerp(upper, center, bite);
    painter.Box({0, 0, Width(), down}, 0, color);
    Teeth::PaintJaw(painter, 0, Width(), down, tooth, true, true, teeth);
    painter.Box({0, up, Width(), Height() - up}, 0, color);
    Teeth::PaintJaw(painter, 0, Width(), up, tooth, false, true, teeth);
}

bool Jaws::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Fill: return value.Take(bite);
    case AnimatedProperty::Color: return value.Take(color);
    default: return Widget::Animate(property, value);
    }
}

void CanvasParticles::OnEnabled() {
    _age = -1;
    if (playsOnEnable) Play();
}

void CanvasParticles::Play() {
    _age = 0;
    ++_seed;
}

void CanvasParticles::OnFrame() {
    if (_age < 0) return;
    _age += Time::RealDelta();
    if (_age > life && !whirls) _age = -1;
}

void CanvasParticles::Paint(Painter& painter) const {
    if (_age < 0 || colors.empty() || life <= 0) return;
    if (whirls) return PaintWhirl(painter);
    uint32_t state = _seed * 7919u;
    const auto chance = [&] { // random, 0 to 1; the same in every frame of a burst
        state = state * 1664525u + 1013904223u;
        return float(state >> 8) / 16777216.0f;
    };
    const float turn = chance();
    for (int i = 0; i < count; ++i) {
        const float angle = 2 * Pi * (turn + float(i) / float(count)), own = 0.75f + 0.25f * chance(), late = isRain ? chance() * life / 2 : 0;
        const float from = isRain ? chance() : 0.5f, spin = chance() - 0.5f, t = (_age - late) / (life - late);
        if (t < 0 || t > 1) continue;
        const float time = t * (life - late),
                    distance = isRain ? 0 : speed * life * own * (1 - (1 - t) * (1 - t)) / 2; // particles slow down
        const Vec2 position{Width() * from + std::cos(angle) * (isRain ? 40 * t : distance),
                            (isRain ? Height() - speed * own * time : Height() / 2 + std::sin(angle) * distance) - fall * time * time / 2};
        const float side = square * own * (isRain ? std::min(1.0f, 4 * (1 - t)) : 1 - t), roll = isRain ? spin * 12 * time : 0;
        painter.RotatedBox(position, roll, side, side * 0.2f, colors[size_t(i) % colors.size()]);
    }
}

void CanvasParticles::PaintWhirl(Painter& painter) const {
    constexpr float TurnsPerSecond = 0.6f;
    for (int i = 0; i < count; ++i) {
        const float fraction = float(i) / float(count),
                    t = std::fmod(_age / life + fraction * 3.7f, 1.0f); // each particle starts at a different time
        const float angle = 2 * Pi * (fraction + _age * TurnsPerSecond), distance = 0.9f + 0.3f * t;
        const Vec2 position{Width() / 2 * (1 + std::cos(angle) * distance), Height() / 2 * (1 + std::sin(angle) * distance)};
        const float side = square * std::sin(Pi * t);
        painter.RotatedBox(position, angle, side, side * 0.5f, colors[size_t(i) % colors.size()]);
    }
}
