#include "game/hud/hud_controlls.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "engine/ui/pointers.h"
#include "engine/ui/text_widget.h"
#include "game/actors/car_player.h"
#include "game/contracts/layers.h"
#include "game/data/config/equipment.h"
#include "game/ui/pictures.h"
#include "game/weapons/equipment_system.h"

#include <array>

COMPONENT(HUD_Controlls)
COMPONENT(HUD_Pointing)
COMPONENT(HUD_Joistick)

void HUD_Controlls::OnControll(bool isOn) {
    for (const auto& half : {containerLeft, containerRight})
        if (half) half->SetActive(isOn);
}
void HUD_Controlls::SetShown(const Ref<Bar>& bar, bool shown) {
    if (bar) bar->Object().SetActive(shown);
}

void HUD_Controlls::Init(Car_Player& controller) {
    ChengBomb(controller.CurrentBombCount());
    const auto* bombs = controller.BombSystem();
    const auto* bomb = bombs && bombs->IsEquippedBomb ? EquipmentsManager::GetAbstractEquipmentBy(bombs->Type(), bombs->CurrentBombID) : nullptr;
    if (btnBomb) btnBomb->SetActive(bomb != nullptr);
    if (bomb && BombIco) Pictures::Show(*BombIco, bomb->Ico);
    ChengTurbo(controller.CurrentTurbo());
    if (FillProgressBomb) FillProgressBomb->SetValue(1);
}

void HUD_Controlls::ChengTurbo(float current) {
    if (TurboBut_Current) TurboBut_Current->SetText(Format("{}<size=28>/100</size>", std::max(0, int(current))));
    if (FillIco) FillIco->SetFill(current / 100);
    if (FillProgress) FillProgress->SetValue(current / 100);
}
void HUD_Controlls::ChengBomb(int count) {
    if (BombBut_Counter) BombBut_Counter->SetText(Format("×{}", count));
    SetShown(FillProgressBomb, !disabledFill && count > 0);
}
void HUD_Controlls::ChangeBombsFill(float time) {
    _refill.Stop();
    _refill = Start(Refill(time));
}
Routine HUD_Controlls::Refill(float time) {
    for (float t = 0; t < time; t += Time::Delta()) {
        if (FillProgressBomb) FillProgressBomb->SetValue(t / time);
        co_await NextFrame();
    }
    if (FillProgressBomb) FillProgressBomb->SetValue(1);
}
void HUD_Controlls::DisableFillTurbo() {
    disabledFill = true;
    SetShown(FillProgress, false);
    SetShown(FillProgressBomb, false);
    if (TurboBut_Current) TurboBut_Current->Object().Parent()->SetActive(false);
}
void HUD_Controlls::DisableTextCountBomb() {
    _disabledCount = true;
    if (BombBut_Counter) BombBut_Counter->Object().Parent()->SetActive(false);
}
void HUD_Controlls::SetInteractable(bool interactable) {
    for (Button* button : Object().GetAllInChildren<Button>()) button->SetInteractable(interactable);
}

namespace {
constexpr int Mouse = 0; // finger id of the mouse
}

void HUD_Pointing::Init(HUD_Controlls& controlls, const Car_Player& carPlayer) {
    Steer(Direction::Ahead); // the button may have been released during a pause
    _controlls = &controlls;
    _player = &carPlayer;
}
std::optional<Vec3> HUD_Pointing::Aim(float height) {
    const auto touch = std::ranges::find(Input::Touches(), Mouse, &Touch::finger);
    const Camera* camera = Camera::Main();
    if (touch == Input::Touches().end() || !Pointers::BeganInScene(Mouse) || !camera) return {};
    const ScreenRay ray = camera->ScreenToRay(touch->position);
    if (ray.direction.y >= 0) return {};
    return ray.from + ray.direction * ((height - ray.from.y) / ray.direction.y);
}

namespace {
/// Returns how far a car at `from` can drive in a direction before it hits something on `layers`, at most `distance`.
float FreeDistance(Vec3 from, Vec3 direction, float distance, uint32_t layers) {
    constexpr float HalfWidth = 0.6f, Height = 0.3f; // units; anything lower is no obstacle
    std::array<Collider*, 1> found;
    for (float next = 0.8f; next < distance; next += 0.8f)
        if (Physics::OverlapSphere(from + direction * next + Vec3::Up() * (HalfWidth + Height), HalfWidth, found, layers, false) > 0) return next;
    return distance;
}
constexpr float Clear = 3;                                                // units that have to be free ahead of the car's center
constexpr uint32_t Walls = Physics::Mask(Layers::Object, Layers::Ground); // ramps are ground
}

void HUD_Pointing::OnStep() {
    if (!_player || !_controlls) return;
    constexpr float Near = 1; // units; the car doesn't turn toward a target closer than this
    const Vec3 car = _player->Position(), offset = (Aim(car.y).value_or(car) - car).Flat();
    const bool isSteering = offset.Length() >= Near && !HasKey(*_left) && !HasKey(*_right);
    const Vec3 toAim = isSteering ? offset.Normalized() : Vec3();
    WatchForWalls(toAim);
    Steer(Turn(_detour == Vec3() ? toAim : _detour));
}
void HUD_Pointing::WatchForWalls(Vec3 toAim) {
    constexpr float Patience = 0.4f, // seconds in which the car has to move by `Step`
        Step = 0.8f,                 // units
        Same = 40;                   // degrees by which the player can move the aim without ending the detour
    const Vec3 car = _player->Position();
    const bool isSteering = toAim != Vec3();
    if (_detour != Vec3() && (!isSteering || Angle(toAim, _detourToAim) > Same || FreeDistance(car, toAim, Clear, Walls) >= Clear)) _detour = {};
    if (!isSteering || !_player->IsAtWall() || Distance(car, _stuckAt) > Step) {
        _stuckAt = car;
        _stuckTime = 0;
    } else if ((_stuckTime += Time::Delta()) > Patience) {
        _stuckTime = 0;
        _detour = FindDetour(toAim);
        _detourToAim = toAim;
    }
}
Vec3 HUD_Pointing::FindDetour(Vec3 toAim) const {
    const auto freeDistance = [&](Vec3 direction) {
        if (Angle(direction, _player->Forward()) < 40) return 0.0f;                                               // the car is stuck there
        return FreeDistance(_player->Position(), direction, 3 * Clear, Walls | Physics::Mask(Layers::ObjectOff)); // also avoids deep water
    };
    for (float angle = 30; angle < 180; angle += 15) {
        const Vec3 left = Quat::Euler(0, -angle, 0) * toAim, right = Quat::Euler(0, angle, 0) * toAim;
        const float leftDistance = freeDistance(left), rightDistance = freeDistance(right);
        if (std::max(leftDistance, rightDistance) >= Clear) return leftDistance > rightDistance ? left : right;
    }
    return -toAim;
}
void HUD_Pointing::Steer(Direction direction) {
    if (direction != _direction) { // ends the old turn, unless a key takes it over
        if (_direction == Direction::Left && !HasKey(*_left)) _controlls->LeftButton(false);
        if (_direction == Direction::Right && !HasKey(*_right)) _controlls->RightButton(false);
    }
    // Presses the button in every step, since a short tap on a key may have released it.
    if (direction == Direction::Left) _controlls->LeftButton(true);
    if (direction == Direction::Right) _controlls->RightButton(true);
    _direction = direction;
}
bool HUD_Pointing::HasKey(const Button& button) { return std::ranges::any_of(button.Keys(), Input::KeyHeld); }
HUD_Pointing::Direction HUD_Pointing::Turn(Vec3 direction) const {
    constexpr float Enough = 4; // degrees to either side that count as straight ahead
    const float angle = direction == Vec3() ? 0 : SignedAngle(_player->Forward().Flat(), direction, Vec3::Up());
    return angle > Enough ? Direction::Right : angle < -Enough ? Direction::Left : Direction::Ahead;
}

void HUD_Joistick::Init(HUD_Controlls& controlls, Car_Player& carPlayer) {
    _controlls = &controlls;
    _player = &carPlayer;
    _timeLerp = carPlayer.Turn_Speed * 0.045f / 3;
}
void HUD_Joistick::OnStep() {
    if (!_player || !_controlls || !_stick) return;
    const bool wasUsed = std::exchange(_isUsed, Input::HasFingers());
    if (!wasUsed && !_isUsed) return; // otherwise the stick would release turn keys that are held
    const float turn = _isUsed ? Turn() : 0;
    const bool goesBack = _back->IsPressed();
    _controlls->LeftButton(turn < 0 || goesBack);
    _controlls->RightButton(turn > 0 || goesBack);
}
float HUD_Joistick::Turn() const {
    const Vec2 stick = _stick->Value();
    const float degrees = std::atan2(stick.x, stick.y) * RadToDeg;
    const Camera* camera = Camera::Main();
    if (degrees == 0 || !camera) return 0;
    const auto within = [](float angle) { return angle - std::floor((angle + 180) / 360) * 360; }; // wraps to -180 … 180
    const float yaw = _player->GetTransform().EulerAngles().y;
    const float turn = within(degrees + camera->GetTransform().EulerAngles().y - yaw) * Clamp01(_timeLerp);
    return std::abs(turn) > _amplitude ? turn : 0;
}
