#include "game/level/traps/crushing_traps.h"

#include "engine/core/random.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"

COMPONENT(Trap_Press)
COMPONENT(Trap_Teeths)
COMPONENT(Trap_Spike)
COMPONENT(Trap_Saw)
COMPONENT(Trap_Saw_Sound)

namespace {
/// Moves the object one step toward `to`. True once it has arrived.
bool Move(Transform& part, Vec3 to, float speed) {
    part.SetLocalPosition(MoveTowards(part.LocalPosition(), to, speed));
    return Distance(part.LocalPosition(), to) < 0.01f;
}
}

void Trap_Press::OnCreated() {
    _max_Left = _defPos_Left = LeftObjTranform->LocalPosition();
    _max_Right = _defPos_Right = RightObjTranform->LocalPosition();
    const float center = CenterPos ? CenterPos->LocalPosition().z : (_defPos_Left.z + _defPos_Right.z) / 2;
    _max_Left.z = center + Gap;
    _max_Right.z = center - Gap;
}
void Trap_Press::OnDisabled() {
    Trap::OnDisabled();
    if (_state != State::Open) _state = State::Opening;
    Release();
}

void Trap_Press::OnCarEnter(Car&, const std::string&) {
    if (_state == State::Open) Start(Close());
}
Routine Trap_Press::Close() {
    _state = State::Triggered;
    co_await Seconds(TimeToPress);
    _state = State::Closing;
    Toggle(SoundIn_Obj, SoundOut_Obj);
    co_await Seconds(TimeToRet);
    _state = State::Opening;
    Toggle(SoundOut_Obj, SoundIn_Obj);
    Release();
}

void Trap_Press::OnStep() {
    ++_sinceLeft, ++_sinceRight;
    if (aeSound) aeSound->SetActive(IsJammed());
    if (IsJammed()) Shake();
    else if (_state == State::Closing) {
        _shake = _toNextShake = 0;
        Move(*LeftObjTranform, _max_Left, SpeedToCenter);
        Move(*RightObjTranform, _max_Right, SpeedToCenter);
    } else if (_state == State::Opening) {
        const bool isLeftBack = Move(*LeftObjTranform, _defPos_Left, SpeedToRet);
        if (Move(*RightObjTranform, _defPos_Right, SpeedToRet) && isLeftBack) _state = State::Open;
    }
}
/// Ten times a second, moves the jaws a little apart or together.
void Trap_Press::Shake() {
    if ((_toNextShake -= Time::Delta()) > 0) return;
    _toNextShake = 0.1f;
    const Vec3 move{0, 0, Random::Range(-ShakeRange, ShakeRange) - _shake};
    _shake += move.z;
    LeftObjTranform->SetLocalPosition(LeftObjTranform->LocalPosition() + move);
    RightObjTranform->SetLocalPosition(RightObjTranform->LocalPosition() - move);
}

void Trap_Press::OnCarStay(Car& car, const std::string& param) {
    if (param == "Left") _sinceLeft = 0;
    else if (param == "Right") _sinceRight = 0;
    Body* body = car.Rigidbody();
    if (!IsJammed() || !body) return;
    if (std::ranges::find(_held, body, &Ref<Body>::Get) == _held.end()) {
        body->SetFreezePosition(false, true, false);
        _held.push_back(body);
    }
    if (++_currentFrame <= MaxFrameToDamage) return;
    _currentFrame = 0;
    car.TakeDamage(nullptr, Car::DamageType::Collision, Damage);
}
void Trap_Press::OnCarExit(Car& car) {
    const auto held = std::ranges::find(_held, car.Rigidbody(), &Ref<Body>::Get);
    if (held == _held.end()) return;
    (*held)->SetFreezePosition(false, false, false);
    _held.erase(held);
}
void Trap_Press::Release() {
    for (const auto& body : _held)
        if (body) body->SetFreezePosition(false, false, false);
    _held.clear();
    _currentFrame = 0;
}

void Trap_Teeths::OnEnabled() {
    _state = State::Opening;
    _isArming = false;
    TriggerDamageGO->SetActive(false);
}
void Trap_Teeths::OnDisabled() {
    Trap::OnDisabled();
    for (auto& held : _held) held.left = 0;
    std::erase_if(_held, [this](Held& held) { return !HoldOn(held); });
}

void Trap_Teeths::OnCarEnter(Car& car, const std::string& param) {
    if (param != "Damage") {
        if ((_state == State::Open || _state == State::Shutting) && !_isArming) Start(Snap());
        return;
    }
    const Ref<Car> bitten = &car;
    car.TakeDamage(nullptr, Car::DamageType::Eat, Damage);
    if (!bitten || !car.Rigidbody() || std::ranges::find(_held, &car, [](const Held& held) { return held.car.Get(); }) != _held.end()) return;
    car.Rigidbody()->SetKinematic(true);
    _held.push_back({&car, car.Rotation(), TimeToHide + 0.25f});
}
Routine Trap_Teeths::Snap() {
    _isArming = true;
    co_await Seconds(TimeToShow);
    _isArming = false;
    _state = State::Shutting;
    Toggle(SoundIn_Obj, SoundOut_Obj);
}
Routine Trap_Teeths::Bite() {
    TriggerDamageGO->SetActive(true);
    co_await Frames(4);
    TriggerDamageGO->SetActive(false);
}

void Trap_Teeths::OnStep() {
    std::erase_if(_held, [this](Held& held) { return !HoldOn(held); });
    if (_state == State::Shutting) {
        if (!Turn(EulerAnglesShowed, SpeedShowing)) return;
        _state = State::Shut;
        _shutTime = 0;
        Start(Bite());
    } else if (_state == State::Opening) {
        if (Turn(EulerAnglesHidden, SpeedHidding)) _state = State::Open;
    } else if (_state == State::Shut && (_shutTime += Time::Delta()) > TimeToHide) {
        _state = State::Opening;
        Toggle(SoundOut_Obj, SoundIn_Obj);
    }
}
bool Trap_Teeths::Turn(Vec3 target, float speed) {
    _angles = MoveTowards(_angles, target, speed);
    TransformLeftTeeths->SetLocalEulerAngles(_angles);
    TransformRightTeeths->SetLocalEulerAngles(-_angles);
    return _angles == target;
}
/// Holds a car in place. Once the time is up, or the car is wrecked or inactive, releases it and returns false. Only a player's wreck
/// stays fixed.
bool Trap_Teeths::HoldOn(Held& held) const {
    if (!held.car || !held.car->Rigidbody()) return false;
    held.left -= Time::Delta();
    if (held.left > 0 && !held.car->IsDeath() && held.car->IsActive()) {
        held.car->SetRotation(held.rotation);
        return true;
    }
    if (!held.car->IsDeath() || held.car->CurrentActorType() != ActorType::Player) held.car->Rigidbody()->SetKinematic(false);
    return false;
}

void Trap_Spike::OnEnabled() {
    _state = State::Hidden;
    TransformSpike->SetLocalPosition(PositionSpikeHide);
}
void Trap_Spike::OnCarStay(Car&, const std::string&) {
    if (_state != State::Hidden) return;
    _state = State::Waiting;
    _wait = TimeWaitToShowSpike;
}
void Trap_Spike::OnStep() {
    _wait -= Time::Delta();
    if (_state == State::Waiting && _wait <= 0) {
        _state = State::Rising;
        Toggle(SoundIn_Obj, SoundOut_Obj);
    } else if (_state == State::Rising && Move(*TransformSpike, PositionSpikeShow, Speed)) {
        _state = State::Shown;
        _wait = TimeWaitToHideSpike;
    } else if (_state == State::Shown && _wait <= 0) {
        _state = State::Sinking;
        Toggle(SoundOut_Obj, SoundIn_Obj);
    } else if (_state == State::Sinking && Move(*TransformSpike, PositionSpikeHide, Speed)) _state = State::Hidden;
}

void Trap_Saw::OnStep() {
    if ((_pause -= Time::Delta()) > 0) return;
    const Transform& end = _moveToStart ? *PositionStart : *PositionEnd;
    if (!Move(*TransformDynamicObj, end.LocalPosition(), Speed)) return;
    _moveToStart = !_moveToStart;
    _pause = TimePause;
}

void Trap_Saw_Sound::OnCreated() {
    onCollisionDamageSystem->onCollisionStay.Add(*this, [this] { _framesSinceContact = 0; });
}
void Trap_Saw_Sound::OnFrame() {
    constexpr int Silence = 10;
    if (_framesSinceContact > Silence) return;
    _curTime = ++_framesSinceContact > Silence ? 0 : _curTime + Time::Delta();
    emitter->SetParameter("is_ON", Clamp01(_curTime / timeInterpolation));
}
