#include "game/actors/scraps.h"

#include "engine/scene/time.h"

#include <stdexcept>

COMPONENT(Scrap)
COMPONENT(ScrapsManager)

void Scrap::OnCreated() { _startScale = Shrinking().LocalScale(); }

void Scrap::Active(Vec3 centerScrapsPosition) {
    Object().SetActive(true);
    if (unConnectFromParent) GetTransform().SetParent(nullptr);
    if (_action == Actions::Drop) {
        const Vec3 direction = (GetTransform().Position() - centerScrapsPosition).Normalized();
        if (Body* body = Get<Body>()) body->AddForce(direction * _forcePower, ForceMode::Impulse);
    }
    _hide.Stop();
    if (_isNeedHide) _hide = Start(Hide());
}

Routine Scrap::Hide() {
    co_await Seconds(_delayToHide);
    const Vec3 scale = Shrinking().LocalScale();
    for (float left = 1; left > 0; left -= Time::Delta() / std::max(_timeHiding, 0.01f)) {
        Shrinking().SetLocalScale(scale * left);
        co_await NextFrame();
    }
    Shrinking().SetLocalScale({});
}

void Scrap::DeActive() {
    Object().SetActive(false); // also stops its motion and its routine
    Shrinking().SetLocalScale(_startScale);
}

void ScrapsManager::OnCreated() {
    const Pose toLocal = GetTransform().GetPose().Inverse();
    for (const auto& scrap : _scraps) _defaults.push_back(toLocal * scrap->GetTransform().GetPose());
}

void ScrapsManager::Drop() {
    if (IsDropped) throw std::logic_error("ScrapsManager can not Drop when IsDropped == true");
    ResetToDefault(); // restores the scraps, which shrink to nothing after each drop
    for (const auto& scrap : _scraps)
        if (scrap) scrap->Active(GetTransform().Position());
    onDrop();
}

void ScrapsManager::ResetToDefault() {
    IsDropped = false;
    for (size_t i = 0; i < _scraps.size(); ++i) {
        if (!_scraps[i]) continue;
        _scraps[i]->DeActive();
        _scraps[i]->GetTransform().SetParent(&GetTransform());
        _scraps[i]->GetTransform().SetPose(GetTransform().GetPose() * _defaults[i]);
    }
    onResetToDefault();
}
