#include "game/map/map_camera.h"

#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "engine/ui/pointers.h"
#include "game/map/map_buildings.h"
#include "game/map/map_controller.h"
#include "game/map/map_planet.h"
#include "game/shell/game.h"

#include <algorithm>
#include <array>
#include <span>

COMPONENT(MapCameraRotator)
COMPONENT(Map_ClickManager)

namespace {
float QuatDot(const Quat& a, const Quat& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
}

void MapCameraRotator::RotateToTargetRotFast(const Quat& rotation) {
    _isRotatingToTargetRot = false;
    GetTransform().SetRotation(rotation);
    TurnLight();
}

void MapCameraRotator::RotateToTargetRot(const Quat& rotation) {
    _targetRot = rotation;
    _isRotatingToTargetRot = true;
    _currentTimeSimulatingInertia = maxTimeSimulatingInertia;
}

float MapCameraRotator::AngleLeft() const {
    if (!_isRotatingToTargetRot) return 0;
    return 2 * std::acos(std::min(1.0f, std::abs(QuatDot(GetTransform().Rotation(), _targetRot)))) * RadToDeg;
}

void MapCameraRotator::OnFrame() {
    if (_isRotatingToTargetRot) {
        const Quat rotation = Slerp(GetTransform().Rotation(), _targetRot, std::min(1.0f, speedRotating * Time::RealDelta()));
        const bool isThere = std::abs(QuatDot(rotation, _targetRot)) > 0.999999f; // too close for float precision to tell the angle from 0
        GetTransform().SetRotation(isThere ? _targetRot : rotation);
        _isRotatingToTargetRot = !isThere;
    }
    TurnLight();
    if (auto* camera = GetInChildren<Camera>()) {
        const float aside = 2.6f * std::min(1.0f, camera->Aspect() * 9 / 16); // panels get smaller on a narrow screen
        _shift += ((_isShifted ? aside : 0) - _shift) * std::min(1.0f, 6 * Time::RealDelta());
        Transform& transform = camera->GetTransform();
        transform.SetLocalPosition({_shift, transform.LocalPosition().y, transform.LocalPosition().z});
    }
    RotateWithWheel();
    bool isTurned = false;
    if (!Input::Touches().empty()) {
        const Touch touch = Input::Touches().front();
        if (Canvas::IsOverCanvas(touch.position)) {
            _prevTochPos = touch.position; // keeps the globe from jumping when the finger leaves a button
            return;
        }
        if (touch.phase == TouchPhase::Began) {
            _prevTochPos = touch.position;
            _followsFinger = false;
        }
        if (touch.phase == TouchPhase::Moved && !_lockRotate && isCanRotateWithTouch && Pointers::BeganInScene(touch.finger)) {
            isTurned = _followsFinger = _followsFinger || !IsTap(_prevTochPos, touch.position);
            if (isTurned) RotateWithTouch(touch.position);
        }
    }
    if (!isTurned) SimulateInertia();
}

bool MapCameraRotator::IsTap(Vec2 from, Vec2 to) const { return Canvas::FromPixels(to - from).Length() < _minDistToRotateEvent; }

void MapCameraRotator::RotateWithTouch(Vec2 position) {
    _dir = Canvas::FromPixels(_prevTochPos - position) * (speedRotating / 60); // turns `speedRotating / 60` degrees per canvas unit
    _prevTochPos = position;
    _currentTimeSimulatingInertia = 0;
    _isRotatingToTargetRot = false;
    EventOnRotate();
    RotateByDir(_dir);
}

/// Turns the globe with the mouse wheel, from level to level along the road.
void MapCameraRotator::RotateWithWheel() {
    constexpr float Notch = 10; // degrees; about the distance between two levels
    if (!Input::Touches().empty() || _isRotatingToTargetRot || _lockRotate) _wheeled = 0;
    if (Input::Wheel() != 0 && !_lockRotate && isCanRotateWithTouch && !Canvas::IsOverCanvas(Input::Pointer())) {
        _wheeled -= Input::Wheel() * Notch;
        _isRotatingToTargetRot = false;
        _currentTimeSimulatingInertia = maxTimeSimulatingInertia;
        EventOnRotate();
    }
    if (_wheeled == 0) return;
    const float step = std::abs(_wheeled) < 0.02f ? _wheeled : _wheeled * std::min(1.0f, 10 * Time::RealDelta());
    _wheeled -= step;
    RotateByDir({step, 0});
}

void MapCameraRotator::RotateByDir(Vec2 step) {
    const auto pitchOf = [](const Quat& rotation) {
        const float x = rotation.ToEuler().x;
        return x < 0 ? x + 360 : x;
    };
    constexpr float Pole = 296; // degrees; beyond this, the levels on the far side of the pole would be seen upside down
    Transform& rig = GetTransform();
    const Quat before = rig.LocalRotation();
    Quat turned = before * Quat::Euler(step.y, 0, 0);
    const float x = pitchOf(turned);
    if (x > clamp_X || x < Pole || (turned * Vec3::Up()).y < 0) turned = before;
    const float around = (x - 265) * (multiplySpeedToPole - 1) / (clamp_X - 265) + 1;
    rig.SetLocalRotation(Quat::Euler(0, -step.x * std::clamp(around, 1.0f, multiplySpeedToPole), 0) * turned);
}

void MapCameraRotator::SimulateInertia() {
    if (_currentTimeSimulatingInertia >= maxTimeSimulatingInertia) return;
    _currentTimeSimulatingInertia += Time::RealDelta();
    const float t = Clamp01(_currentTimeSimulatingInertia / maxTimeSimulatingInertia);
    const float largest = std::max(std::abs(_dir.x), std::abs(_dir.y));
    if (largest > maxClampInertia) _dir = _dir * (maxClampInertia / largest);
    RotateByDir(_dir * (inertiaDeceleration * (1 - t)));
}

void MapCameraRotator::TurnLight() {
    if (!_light) return;
    const Vec3 angles = (GetTransform().Rotation() * Quat::Euler(_lightPitch, _lightYaw, 0)).ToEuler();
    _light->GetPlace().pitch = angles.x;
    _light->GetPlace().yaw = angles.y;
}

/// Called when the Return key is pressed. Opens the place where the player's car is: a level or the arena. If that level has been won,
/// opens the next one instead. If the car is at the arena but the player looks at another place, opens the level there or the next one
/// on the way. Does nothing while a widget covers the place.
void Map_ClickManager::ChooseByKey() {
    auto* map = Map_Controller::Instance();
    const Camera* camera = Camera::Main();
    if (!camera || Game::CurrentState() != Game::GameState::Map) return;
    const auto canTouch = [camera](Vec3 point) {
        const Vec3 onScreen = camera->WorldToScreen(point);
        return !Canvas::IsOverCanvas({onScreen.x, onScreen.y});
    };
    auto* arena = map->ArenaOfCar();
    constexpr float Centered = 0.985f; // cosine of 10 degrees, about half the way from the arena to the nearest level
    if (arena && Dot(arena->GetTransform().Forward(), map->Planet->MapCameraRotator->GetTransform().Forward()) > Centered) {
        if (canTouch(arena->CarConnector().Position())) arena->Press();
        return;
    }
    const auto find = [map](LevelsConfig::PackAndLevel level) { return map->Planet->GetLevel_ItemByPackAndLevel(level.Pack, level.Level); };
    const auto selected = arena ? map->Planet->LevelInView() : map->Planet->GetSelectedPackAndLevel();
    auto* item = find(selected);
    if (!item || !canTouch(item->Top())) return;
    if (arena) item = find(Map_Controller::NextOnTheWayTo(selected));
    if (!map->OpenNextLevel()) Choose(*item);
}

void Map_ClickManager::OnFrame() {
    if (Input::KeyDown("Return") && !Focus::Get() && !Pointers::IsIgnoring()) ChooseByKey();
    if (Input::Touches().empty()) return;
    const Touch touch = Input::Touches().front();
    if (touch.phase == TouchPhase::Began) {
        _prevTochPos = touch.position;
        _touchOnGO = !Canvas::IsOverCanvas(touch.position) && !Pointers::IsIgnoring();
    }
    if (touch.phase == TouchPhase::Ended && _touchOnGO) Check(_prevTochPos, touch.position);
}

void Map_ClickManager::Choose(Map_Level_Item& item) {
    auto* map = Map_Controller::Instance();
    item.Click();
    map->OnLevelPress(item.Pack, item.Level);
    const bool isOpen = map->UI->Brieffing->IsShowed();
    Sound::PlayOnce(isOpen ? "event:/UI/ui_press" : "event:/UI/ui_refuse");
    if (isOpen) return;
    item.ShowRefused();
    const auto openers = LevelsConfig::Instance().GetPackLevelsWhichOpenedPackLevel(item.Pack, item.Level);
    if (!openers.empty()) TellToWin(openers.front());
}

namespace {
/// Finds the level under a finger. Near the globe's rim, where levels overlap, returns the one closest to the finger on the screen.
Map_Level_Item* FindLevel(std::span<const RayHit> met, const Camera& camera, Vec2 finger) {
    Map_Level_Item* found = nullptr;
    float closest = 0;
    for (const RayHit& hit : met) {
        auto* item = hit.collider->Object().GetInParents<Map_Level_Item>();
        if (!item) break;
        const Vec3 onScreen = camera.WorldToScreen(item->Top());
        const float distance = (Vec2{onScreen.x, onScreen.y} - finger).Length();
        if (!found || distance < closest) found = item, closest = distance;
    }
    return found;
}
}

void Map_ClickManager::Check(Vec2 from, Vec2 to) {
    auto* map = Map_Controller::Instance();
    const Camera* camera = Camera::Main();
    if (!camera || !map->Planet->MapCameraRotator->IsTap(from, to) || Game::CurrentState() == Game::GameState::Cinematics) return;
    const ScreenRay ray = camera->ScreenToRay(to);
    std::array<RayHit, 4> hits;
    std::span<const RayHit> met = std::span(hits).first(size_t(Physics::RaycastAll(ray.from, ray.direction, 100, hits)));
    const bool isCarFirst = !met.empty() && met.front().collider->Object().Name() == "PC_Car_01_beetle_3_DONT_RENAME";
    if (isCarFirst) {
        ++Game::Instance().countPressedOnBeetlee;
        met = met.subspan(1);
    }
    Map_Level_Item* item = FindLevel(met, *camera, to);
    if (isCarFirst && !item) return;    // if there is a level behind the car, the player meant that
    constexpr double DoubleClick = 0.4; // real seconds; the second click of a double click is ignored: the globe has turned by then
    if (map->UI->Brieffing->IsShowed() && Time::RealNow() < _chosenAt + DoubleClick && map->Planet->MapCameraRotator->IsTap(_chosenFrom, to)) return;
    if (item) {
        Choose(*item);
        _chosenAt = Time::RealNow();
        _chosenFrom = to;
        return;
    }
    map->UI->Brieffing->Hide();
    if (auto* marker = met.empty() ? nullptr : met.front().collider->Object().GetInParents<Map_PlaceMarker>()) marker->Press();
}
