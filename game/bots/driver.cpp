#include "game/bots/driver.h"

#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "game/ai/drives.h"
#include "game/contracts/fight.h"
#include "game/hud/hud_controlls.h"
#include "game/level/arrow_to_target.h"
#include "game/level/level_controller.h"
#include "game/level/prizes.h"
#include "game/level/spawn_points.h"

namespace {
/// Returns the main mission if no arrow leads to its targets, otherwise null.
Mission* FindHunt() {
    const auto* level = Level_Controller::Instance();
    return level && !level->Missions->MainMission().HasArrow() ? &level->Missions->MainMission() : nullptr;
}

/// Returns the mission's nearest target within sight, or null.
const SceneObject* FindHidden(const Car& car, Mission& hunt) {
    const SceneObject* found = nullptr;
    float best = 13; // units, about as far as the player can see
    for (const SceneObject* target : hunt.Targets())
        if (const float distance = Distance(target->GetTransform().Position(), car.Position()); distance < best) best = distance, found = target;
    return found;
}
const SceneObject* FindEnemy(const Car& car) {
    const Car* nearest = nullptr;
    float best = 1e9f;
    for (IActor* actor : ::Fight::GetActors()) {
        const auto* other = dynamic_cast<const Car*>(actor);
        if (!other || other->Team() == car.Team() || other->IsDeath() || other->CurrentActorType() == ActorType::Civil) continue;
        if (const float distance = Distance(other->Position(), car.Position()); distance < best) best = distance, nearest = other;
    }
    return nearest ? &nearest->Object() : nullptr;
}

/// The nearest enemy right in front of the car, to bite on the way.
const SceneObject* FindSnack(const Car& car) {
    const Car* snack = nullptr;
    float best = 12;
    for (IActor* actor : Fight::GetActors()) {
        const auto* other = dynamic_cast<const Car*>(actor);
        if (!other || other->Team() == car.Team() || other->IsDeath() || other->Rigidbody()->IsKinematic()) continue; // trains can't be bitten
        const Vec3 offset = other->Position() - car.Position();
        const float distance = offset.Length();
        if (distance < best && Dot(offset, car.Forward()) > 0.8f * distance) best = distance, snack = other;
    }
    return snack ? &snack->Object() : nullptr;
}

/// A gift box or rocket part in the level.
const SceneObject* FindPrize() {
    const auto isThere = [](const SceneObject& prize) { return prize.IsActive() && prize.Layer() != Layers::NoCollision; };
    const auto* gift = Scenes::FindFirst<BoxOnLevel_Giftboxes>();
    if (gift && isThere(gift->Object())) return &gift->Object();
    const auto* part = Scenes::FindFirst<RocketPartOnLevel_Part>();
    return part && isThere(part->Object()) ? &part->Object() : nullptr;
}

const SceneObject* FindGoal(const Car& car) {
    if (const SceneObject* snack = FindSnack(car)) return snack;
    if (const SceneObject* prize = FindPrize()) return prize;
    if (Mission* hunt = FindHunt()) return FindHidden(car, *hunt);
    const auto* arrow = ArrowToTarget::Instance();
    return arrow && arrow->Target() && arrow->Target()->IsActive() ? arrow->Target() : FindEnemy(car);
}

/// Returns the next point to steer toward on the way to a goal: around obstacles, and ahead of the goal if it is a moving car.
Vec3 FindAim(const Car& car, const SceneObject& goal) {
    const Vec3 own = car.Position();
    Vec3 aim = goal.GetTransform().Position(), drivable;
    if (const auto* other = goal.GetInParents<Car>(); other && other->Rigidbody())
        aim = aim + other->Rigidbody()->Velocity() * std::min(1.0f, Distance(aim, own) / 14);
    if (Navigation::NearestPoint(aim, 6, drivable)) aim = drivable;
    std::vector<Vec3> corners;
    if (Navigation::FindPath(own, aim, corners) == Navigation::PathStatus::None) return aim;
    for (size_t i = 1; i < corners.size(); ++i) {
        aim = corners[i];
        if (Distance(aim, own) > 4.5f) break;
    }
    return aim;
}
}

Car* Driver::FindCar() {
    for (IActor* actor : ::Fight::GetActors())
        if (auto* car = dynamic_cast<Car*>(actor); car && car->DriveType() == typeid(DriveHUDController)) return car;
    return nullptr;
}

void Driver::Begin(Doing doing, float seconds) {
    _doing = doing;
    _left = seconds;
    _standing = _turning = 0;
    LetGo();
    if (doing == Doing::Backing) Hold("Down", true);
}

void Driver::Drive(Car& car) {
    if (!::Fight::IsGamePlay() || car.IsDeath() || !car.Rigidbody()) return LetGo();
    if (Time::Scale() == 0) { // a tutorial lesson waits for one of these keys
        const char* asked = std::ranges::count(_held, "Space") > 0 ? "X" : "Space";
        LetGo();
        return Hold(asked, true);
    }
    const float passed = Time::RealDelta();
    if (_doing != Doing::Steering && (_left -= passed) <= 0) Begin(Doing::Steering, 0);
    Watch(car, passed);
    if (_doing == Doing::Backing || (_untilLook -= passed) > 0) return;
    _untilLook = 0.1f;
    Steer(car);
    Fight(car);
}

/// Backs off after standing still for a while, and drives straight on after turning in circles.
void Driver::Watch(const Car& car, float seconds) {
    _standing = car.Rigidbody()->Velocity().Flat().Length() < 1.2f ? _standing + seconds : 0;
    if (_doing != Doing::Steering) return;
    if (_standing > 0.8f) Begin(Doing::Backing, 0.9f);
    else if (_turning > 2.5f) Begin(Doing::GoingStraight, 0.9f);
}

/// Searches the level by visiting its portals, as there is one in every corner. Returns the next one.
const SceneObject* Driver::LookAround(const Car& car) {
    const SceneObject* next = nullptr;
    float best = 1e9f;
    for (const auto* portal : Scenes::FindAll<SpawnEnemyPoint>()) {
        const float distance = Distance(portal->GetTransform().Position(), car.Position());
        if (distance < 8) _visited.insert(portal->PointIndex);
        if (distance < best && !_visited.contains(portal->PointIndex)) best = distance, next = &portal->Object();
    }
    if (!next) _visited.clear();
    return next;
}

void Driver::Steer(const Car& car) {
    const SceneObject* goal = FindGoal(car);
    if (!goal && FindHunt()) goal = LookAround(car);
    _hasGoal = goal != nullptr;
    if (!goal) return LetGo();
    const Vec3 toAim = FindAim(car, *goal) - car.Position(), forward = car.Forward();
    _distance = Distance(goal->GetTransform().Position(), car.Position());
    _angle = std::atan2(forward.z * toAim.x - forward.x * toAim.z, forward.x * toAim.x + forward.z * toAim.z) * RadToDeg;
    if (_doing != Doing::Steering) return;
    if (_habits.device == InputDevice::Mouse) return PointTo(car, toAim);
    const float soon = _angle - car.Rigidbody()->AngularVelocity().y * RadToDeg * 0.12f; // the car keeps turning for a moment
    const std::string key = soon > 7 ? "Right" : soon < -7 ? "Left" : "";
    const bool isSame = std::ranges::find(_held, key) != _held.end();
    _turning = isSame ? _turning + 0.1f : 0;
    for (const char* side : {"Left", "Right"}) Hold(side, key == side);
}

void Driver::Fight(const Car& car) {
    const auto* player = dynamic_cast<const ICarPlayer*>(&car);
    if (!player) return;
    Hold("X", _habits.turbo && _hasGoal && std::abs(_angle) < 12 && _distance > 3 && _distance < 13 && player->CurrentTurbo() > 15);
    const bool isFollowed = std::ranges::any_of(::Fight::GetActors(), [&](const IActor* actor) {
        const Vec3 offset = actor->Position() - car.Position();
        return actor->Team() != car.Team() && actor->CurrentActorType() != ActorType::Civil && !actor->IsDeath() && offset.Length() < 5 &&
               Dot(offset.Normalized(), car.Forward()) < -0.6f && actor->Rigidbody() && Dot(actor->Rigidbody()->Velocity(), offset) < 0;
    });
    Hold("Space", _habits.bombs && isFollowed && player->CurrentBombCount() > 0);
}

void Driver::Hold(const std::string& key, bool isHeld) {
    if ((std::ranges::find(_held, key) != _held.end()) == isHeld) return;
    Press(key, isHeld);
    if (isHeld) _held.push_back(key);
    else std::erase(_held, key);
}
void Driver::LetGo() {
    for (const std::string& key : _held) Press(key, false);
    _held.clear();
    if (std::exchange(_isPointing, false)) Input::TouchUp();
}

void Driver::Press(const std::string& key, bool isDown) const {
    struct Other {
        const char *key, *mouse, *button;
    };
    static constexpr Other Others[] = {
        {"Left", "", "Left"}, {"Right", "", "Right"}, {"Down", "", "Back"}, {"X", "Mouse Right", "Turbo"}, {"Space", "Mouse Wheel", "Bomb"}};
    const auto other = std::ranges::find(Others, key, &Other::key);
    const bool isMouse = _habits.device == InputDevice::Mouse;
    if (_habits.device == InputDevice::Keys || (isMouse && *other->mouse)) {
        const std::string name = _habits.device == InputDevice::Keys ? key : other->mouse;
        return isDown ? Input::PressKey(name) : Input::ReleaseKey(name);
    }
    const int finger = isMouse ? 0 : Input::FirstFinger + int(other - Others);
    const auto* buttons = Scenes::FindFirst<HUD_Controlls>(); // the touch buttons chosen in the settings
    const SceneObject* button = isMouse ? Scenes::FindObject("KeyDown") : buttons ? buttons->Object().Find(other->button) : nullptr;
    if (isDown && button) Input::TouchDown(button->Get<Widget>()->Center() * Canvas::Scale(), finger);
    else Input::TouchUp(finger);
}
void Driver::PointTo(const Car& car, Vec3 direction) {
    const Vec3 onScreen = Camera::Main()->WorldToScreen(car.Position() + direction.Flat().Normalized() * 4);
    if (std::exchange(_isPointing, true)) Input::TouchMove({onScreen.x, onScreen.y});
    else Input::TouchDown({onScreen.x, onScreen.y});
    _turning = std::abs(_angle) > 7 ? _turning + 0.1f : 0;
}
