#include "game/actors/car_body_art.h"

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/scene/time.h"
#include "game/actors/car_player.h"
#include "game/actors/turbo_bite.h"
#include "game/contracts/fight.h"
#include "game/data/config/game_constants.h"

COMPONENT(CarBodyArt)

void CarBodyArt::OnFirstFrame() {
    _car = Object().GetInParents<Car>();
    _model = GetInChildren<Model>();
    _body = _model ? &_model->GetTransform() : &GetTransform();
    _height = _body->LocalPosition().y;
    _size = _body->LocalScale();
    _jaws.Find(Object());
    _eyes.Find(Object());
    if (_car) _shownHp = _car->CurrentHP();
}

namespace {
/// Moves a value toward its target, fast at first.
void Follow(float& value, float target, float rate) { value += (target - value) * std::min(1.0f, Time::Delta() * rate); }
}

void CarBodyArt::OnLateFrame() {
    if (!_car || Time::Delta() <= 0) return;
    Chew();
    Lean();
    Flash();
    if (_eyes.Exist()) Look();
}

/// Animates the jaws: a third open at rest, wide open for the turbo, and chewing with a lunge at each bite.
void CarBodyArt::Chew() {
    if (_car->EatAnimator && _car->EatAnimator->GetBool(GameConstants::AnimatorParam_IsAttack)) {
        const float before = _chew;
        _chew = std::fmod(_chew + Time::Delta() * chewing, 1.0f);
        if (_chew < before) _lunge = 1;
        _open = _chew < 0.35f ? _chew / 0.35f : _chew < 0.5f ? 1 : std::max(0.0f, 1 - (_chew - 0.5f) / 0.15f);
    } else {
        _chew = 0;
        Follow(_open, _car->TurboBite && _car->TurboBite->IsBiting() ? 1.25f : 0.35f, 12);
    }
    Follow(_lunge, 0, 9);
    if (std::exchange(_shownOpen, _open) != _open) _jaws.Open(_open);
}

void CarBodyArt::Lean() {
    const Vec3 velocity = _car->Rigidbody() ? _car->Rigidbody()->Velocity() : Vec3{};
    const Vec3 local = _car->GetTransform().InverseTransformDirection(velocity);
    Follow(_leanNow, std::clamp(-local.x / 5, -1.0f, 1.0f) * lean, 10);
    Follow(_pitchNow, std::clamp(-local.z / 10, -0.6f, 1.0f) * 3, 6);
    if (!_car->OnGround()) _squash = std::min(_squash + Time::Delta(), 0.25f);
    else Follow(_squash, 0, 14);
    const float flat = _car->OnGround() ? 1 - _squash * 0.6f : 1;
    _body->SetLocalPosition({0, _height, 0.2f * _lunge});
    _body->SetLocalRotation(Quat::Euler(_pitchNow - 4 * _lunge, 0, _leanNow));
    _body->SetLocalScale(_size * Vec3{1 / std::sqrt(flat * (1 + 0.08f * _lunge)), flat, 1 + 0.08f * _lunge});
}

/// Flashes the car white when it is hurt, at most four times per second, since jaws do damage in every physics step. Also gives the
/// player's own car a bright outline during play, so that it stands out among enemies and rocks.
void CarBodyArt::Flash() {
    _sinceFlash += Time::Delta();
    const float hp = _car->CurrentHP();
    if (hp > _shownHp) _shownHp = hp;
    if (hp < _shownHp && _sinceFlash > 0.25f) {
        _flash = FlashFor(_shownHp - hp);
        _shownHp = hp;
        _sinceFlash = 0;
    }
    const float flash = _sinceFlash < 0.08f ? _flash : 0;
    const auto* player = dynamic_cast<const Car_Player*>(_car.Get());
    const bool isOwn = player && player->IsDrivenByPlayer() && Fight::IsGamePlay();
    const Color ink = isOwn ? Color::Hex(0xFFF6DC) : Color{0, 0, 0, 0};
    if (!_model || (_model->Material().flash == flash && _model->Material().ink == ink)) return;
    MeshMaterial material = _model->Material();
    material.flash = flash;
    material.ink = ink;
    _model->SetMaterial(material);
}

/// Returns how white the car flashes for a loss of hit points. A boss is large and lives long: if it flashed brightly at every bite, it
/// would flicker during the whole fight.
float CarBodyArt::FlashFor(float loss) const {
    constexpr float Bright = 0.3f, Heavy = 0.1f; // `Heavy`: the fraction of a boss's hit points for which it flashes brightly
    return _car->CurrentActorType() == ActorType::Boss ? Bright * std::sqrt(Clamp01(loss / (Heavy * _car->MaxHP()))) : Bright;
}

/// Turns the eyes to the camera when on display, otherwise to the nearest opponent.
void CarBodyArt::Look() {
    if (_car->isOnDisplay) return _eyes.LookAtViewer(_car->GetTransform());
    if ((_gaze -= Time::Delta()) <= 0) {
        _gaze = 0.2f;
        FindPrey();
    }
    if (!_prey) return _eyes.Look(0, 0);
    const Vec3 toPrey = _car->GetTransform().InverseTransformDirection(_prey->Position() - _car->Position());
    _eyes.Look(std::atan2(toPrey.x, toPrey.z) * RadToDeg, 0);
}

void CarBodyArt::FindPrey() {
    _prey = nullptr;
    float best = 144;
    for (IActor* actor : Fight::GetActors()) {
        const float distance = (actor->Position() - _car->Position()).SqrLength();
        if (distance >= best || distance < 0.01f || actor->Team() == _car->Team() || actor->IsDeath()) continue;
        best = distance;
        _prey = actor;
    }
}
