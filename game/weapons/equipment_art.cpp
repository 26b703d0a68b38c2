#include "game/weapons/equipment_art.h"

#include "engine/scene/time.h"

#include <algorithm>
#include <cmath>

COMPONENT(EquipmentArt)

void EquipmentArt::OnFirstFrame() {
    const Model* shown = model ? model.Get() : Get<Model>();
    if (!shown) return;
    static constexpr std::pair<const char*, Vec3> parts[] = {{"rotor", {0, 1, 0}},      {"rotor_r", {0, 1, 0}}, {"rotor_l", {0, 1, 0}},
                                                             {"tail_r", {0, 1, 0}},     {"tail_l", {0, 1, 0}},  {"blade", {0, 1, 0}},
                                                             {"tail_rotor", {1, 0, 0}}, {"drill", {0, 0, 1}}};
    for (const auto& [name, axis] : parts)
        if (Transform* part = shown->Part(name)) _turning.push_back({part, axis});
    _barrel = shown->Part("barrel");
    if (!_barrel) return;
    _barrelRest = _barrel->LocalPosition();
    if (model) _barrelTurned = GetTransform().Rotation().Inverse() * _barrel->Rotation();
}

void EquipmentArt::OnFrame() {
    for (const auto& [part, axis] : _turning)
        if (part) part->SetLocalRotation(part->LocalRotation() * Quat::AngleAxis(1100 * Time::Delta(), axis));
    if (_barrel && model) _barrel->SetRotation(GetTransform().Rotation() * _barrelTurned);
    if (!_barrel || _kick <= 0) return;
    _kick = std::max(0.0f, _kick - Time::Delta() / 0.2f);
    const Vec3 ahead = _barrel->LocalRotation() * (_barrelTurned.Inverse() * Vec3{0, 0, 1});
    _barrel->SetLocalPosition(_barrelRest - ahead * (0.16f * _kick * _kick));
    if (barrelTurn == 0) return;
    _angle = std::fmod(_angle + barrelTurn * Time::Delta(), 360.0f);
    _barrel->SetLocalRotation(Quat::Euler(0, 0, _angle));
}
