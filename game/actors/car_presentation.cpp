#include "game/actors/car_presentation.h"

#include "engine/core/random.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/render_list.h"
#include "engine/scene/time.h"
#include "game/actors/car.h"
#include "game/actors/turbo_bite.h"
#include "game/contracts/fight.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/scene_helpers.h"

COMPONENT(Car_WheelsArt_Controller)
COMPONENT(Car_WheelTrails_v2)
COMPONENT(Car_OnCar_Effect)
COMPONENT(CarSound)
COMPONENT(CarEnemySound)
COMPONENT(CarCivilSound)
COMPONENT(Car_Scrap)
COMPONENT(BarSystem)
COMPONENT(CarBodyArt)

void Car_WheelsArt_Controller::Find() {
    if (std::exchange(_isFound, true)) return;
    Object().Walk([this](SceneObject& part) {
        if (part.Name().starts_with("wheel_")) _wheels.push_back(&part.GetTransform());
        if (part.Name().starts_with("tread_")) _treads.push_back(&part.Add<OffsetTexture>());
        return true;
    });
}
void Car_WheelsArt_Controller::SetRotate(float speed, bool goBack) {
    Find();
    if (goBack) speed = -speed;
    _spin = std::fmod(_spin + speed * SpeedMultiplier, 360.0f);
    for (const auto& tread : _treads)
        if (tread) tread->SetPercent(speed);
}
void Car_WheelsArt_Controller::OnFrame() {
    _turn += std::clamp(_targetTurn - _turn, -speedRotateTurn * Time::Delta(), speedRotateTurn * Time::Delta());
    for (const auto& wheel : _wheels) {
        if (!wheel) continue;
        const bool isLeft = wheel->Object().Name().ends_with("_l"), isFront = wheel->Object().Name().find("front") != std::string::npos;
        wheel->SetLocalRotation(Quat::Euler(0, (isLeft ? 180.0f : 0) + (isFront ? _turn : 0), 0) * Quat::Euler(isLeft ? -_spin : _spin, 0, 0));
    }
}

void Car_WheelTrails_v2::Init(Car& car, float driftAngle, float driftEndTime, float driftEffectMinSpeed) {
    _car = &car;
    _driftAngle = driftAngle;
    _driftEndTime = driftEndTime;
    _driftEffectMinSpeed = driftEffectMinSpeed;
    if (Trails.empty())
        for (Trail* trail : Object().GetAllInChildren<Trail>())
            if (trail->isFlat) Trails.push_back(trail);
    SetDriftTrail(false);
}
void Car_WheelTrails_v2::OnStep() {
    if (!_car || ++_checkCounter < 5) return;
    _checkCounter = 0;
    const Vec3 velocity = _car->Rigidbody()->Velocity();
    const float angle = std::acos(std::clamp(Dot(_car->Forward(), velocity.Normalized()), -1.0f, 1.0f)) * RadToDeg;
    const bool slides = _car->OnGround() && angle > _driftAngle && angle < 180 - _driftAngle;
    if (slides) _driftCounter = _driftEndTime;
    SetDriftTrail(_driftCounter > 0);
    if (Drift) Drift->SetParameter("is_ON", slides && _isDrifting ? 1 : 0); // the marks go on for longer
    if (_driftCounter > 0) --_driftCounter;
}
void Car_WheelTrails_v2::SetDriftTrail(bool on) {
    if (!_car || !_car->OnGround() || _car->CurrentSqrSpeed() < _driftEffectMinSpeed) {
        _driftCounter = 0;
        on = false;
    }
    for (const auto& trail : Trails)
        if (trail) trail->isEmitting = on;
    if (std::exchange(_isDrifting, on) == on) return;
    if (auto* dust = GetInChildren<ParticleEffect>()) on ? dust->Play() : dust->Stop();
}

void Car_OnCar_Effect::Init(Transform& target) {
    SetEnabled(true);
    _target = &target;
    if (Particles.empty())
        for (ParticleEffect* effect : Object().GetAllInChildren<ParticleEffect>()) Particles.push_back(effect);
    SetEmition(true);
    SetOn(false);
    OnStep();
}
void Car_OnCar_Effect::OnStep() {
    if (_target) GetTransform().SetPose(_target->GetPose()); // flames lean back
}
void Car_OnCar_Effect::SetOn(bool on) {
    if (On_Obj) On_Obj->SetActive(on);
}
void Car_OnCar_Effect::SetEmition(bool on) {
    for (const auto& effect : Particles)
        if (effect) on ? effect->Play() : effect->Stop();
}
void Car_OnCar_Effect::Flash(Transform& place, float seconds) {
    Init(place);
    SetOn(true);
    Start(EndAfter(seconds));
}
Routine Car_OnCar_Effect::EndAfter(float seconds) {
    co_await Seconds(seconds);
    End();
}
void Car_OnCar_Effect::End() {
    SetEmition(false);
    if (Particles.empty() || !Object().IsActive()) Off();
    else Start(Fade());
}
Routine Car_OnCar_Effect::Fade() {
    co_await RealSeconds(1);
    Off();
}
void Car_OnCar_Effect::Off() {
    _target = nullptr;
    SetOn(false);
    SetEnabled(false);
    Object().SetActive(false);
}

void CarSound::PlayOneShotByEvent(PlayerEvents event, Vec3 position) const {
    for (const auto& each : sounds)
        if (each.event == event) Sound::PlayOnce(each.sound, position);
}

void CarSound::OnFirstFrame() { _car = Get<Car>(); }
void CarSound::OnFrame() {
    if (!_car || Time::Delta() <= 0) return;
    Drive();
    MoveJaws();
}
void CarSound::Drive() {
    if (!Engine) return;
    const bool runs = _car->IsActive() && !_car->IsDeath();
    if (runs != Engine->IsPlaying()) runs ? Engine->Play() : Engine->Stop();
    const float top = std::sqrt(std::max(1.0f, _car->MaxSpeed)), share = _car->Rigidbody() ? _car->Rigidbody()->Velocity().Length() / top : 0;
    const bool pushes = Fight::IsGamePlay() && _car->CanGo() && _car->OnGround();
    const float lag = std::min(1.0f, Time::Delta() / 0.15f);
    _speed += (std::min(share, 1.7f) + (_car->OnGround() ? 0 : 0.25f) - _speed) * lag;
    _load += ((pushes ? Lerp(1, 0.4f, Clamp01(share * 4 - 3)) : 0) - _load) * lag; // it labours until it is nearly as fast as it can be
    Engine->SetParameter("speed", _speed);
    Engine->SetParameter("load", _load);
}
void CarSound::Eat(float share) {
    _eaten = share;
    if (share >= 1) _untilGulp = 0.3f;
}
/// One bite, and then the jaws close four times a second, as they are seen to. Closings that take next to nothing are heard once a
/// second: a boss is chewed for half a minute.
void CarSound::MoveJaws() {
    if (_untilGulp > 0 && (_untilGulp -= Time::Delta()) <= 0) { // after the bang
        Sound::PlayOnce("event:/Actors/Player/Mechanics/gulp", _car->Position());
        _untilChewing = 1; // the jaws go on for a while, with nothing between them
    }
    if (!_car->EatAnimator || !_car->EatAnimator->GetBool(GameConstants::AnimatorParam_IsAttack)) {
        _sinceEating += Time::Delta();
        return;
    }
    if (std::exchange(_sinceEating, 0) > 0.1f) {
        Sound::PlayOnce("event:/Actors/Player/Mechanics/bite", _car->Position());
        _untilChewing = 0.4f;
    } else if ((_untilChewing -= Time::Delta()) <= 0) {
        Sound::PlayOnce("event:/Actors/Player/Mechanics/chew", _car->Position(), "eaten", _eaten);
        constexpr float Mouthful = 0.04f;
        _untilChewing += std::abs(_eaten - std::exchange(_eatenBefore, _eaten)) < Mouthful ? 1 : 0.25f;
    }
}

void RareSound::Play(Vec3 position) {
    if (!sound.empty()) Sound::PlayOnce(sound, position);
    _wait = Random::Range(minTime, maxTime);
}
void CarEnemySound::PlayOneShotByEvent(EnemyEvents event) {
    const Vec3 position = GetTransform().Position();
    if (event == EnemyEvents::Idle) idle.Play(position);
    else if (event == EnemyEvents::Attack) attack.Play(position);
    else if (const auto& path = event == EnemyEvents::Dead ? refSound_Dead : refSound_TurboBite; !path.empty()) Sound::PlayOnce(path, position);
}
void CarEnemySound::OnFrame() {
    if (!Fight::IsGamePlay()) return;
    idle.Pass(Time::Delta());
    attack.Pass(Time::Delta());
}
void CarCivilSound::PlayOneShotByEvent(CivilEvents event) {
    if (event == CivilEvents::Idle) idle.Play(GetTransform().Position());
    else if (!refSound_Dead.empty()) Sound::PlayOnce(refSound_Dead, GetTransform().Position());
}
void CarCivilSound::OnFrame() {
    if (Fight::IsGamePlay()) idle.Pass(Time::Delta());
}

void Car_Scrap::Init() {
    _start = {GetTransform().LocalPosition(), GetTransform().LocalRotation()};
    _startScale = GetTransform().LocalScale();
}
void Car_Scrap::DropScrap(float force, Vec3 position, float radius) {
    if (Body* body = Get<Body>()) {
        body->SetKinematic(false);
        body->AddExplosionForce(force, position, radius);
    }
    DropWithoutForce();
}
void Car_Scrap::DropWithoutForce() {
    if (Body* body = Get<Body>()) body->SetKinematic(false);
    if (Object().IsActive()) Start(Shrink());
}
Routine Car_Scrap::Shrink() {
    co_await Seconds(TimeToOff_Sec);
    const Vec3 scale = GetTransform().LocalScale();
    for (float t = 1; t > 0; t -= Time::Delta() * Art_SpeedMultiplier) {
        GetTransform().SetLocalScale(scale * std::max(t, 0.01f));
        co_await NextFrame();
    }
}
void Car_Scrap::ResetLocation() {
    StopRoutines();
    if (Body* body = Get<Body>()) body->SetKinematic(true);
    GetTransform().SetLocalPosition(_start.position);
    GetTransform().SetLocalRotation(_start.rotation);
    GetTransform().SetLocalScale(_startScale);
}

namespace {
std::vector<BarSystem*>& Bars() {
    static std::vector<BarSystem*> bars;
    return bars;
}
}
struct BarDrawing {
    static void Draw(RenderList& list, const Camera& camera) {
        constexpr float BelowHud = 0.74f; // of the way from the middle of the picture to its upper edge
        const Vec3 right = camera.GetTransform().Right(), up = camera.GetTransform().Up();
        const Pose pose = camera.GetTransform().GetPose();
        const float top = BelowHud * std::tan(camera.FieldOfView() * DegToRad / 2);
        for (const BarSystem* bar : Bars()) {
            if (!bar->_isShown || (bar->hidesWhenEmpty && bar->_value <= 0) || (bar->hidesWhenFull && bar->_value >= 1)) continue;
            const Vec3 actor = bar->GetTransform().Position(), seen = pose.Inverse() * actor;
            const float room = std::max(0.0f, seen.z * top - seen.y); // rather over the actor than behind the HUD
            const Vec3 middle = actor + up * (std::min(bar->lift, room) + (bar->_size - 1) * bar->height / 2); // it grows upwards
            const auto add = [&](float from, float to, float height, Color color, int order) {
                const float half = bar->width * bar->_size / 2;
                list.Add(Mark{.shape = MarkShape::Bar,
                              .center = middle + right * ((from + to) / 2 * half),
                              .right = right * ((to - from) / 2 * half),
                              .up = up * (height * bar->_size),
                              .color = color,
                              .width = 1,
                              .order = order});
            };
            const float rim = 0.05f;
            add(-1 - rim, 1 + rim, bar->height / 2 + rim, Color::Hex(0x06191E), 10);
            if (bar->tellsLosses && bar->_trail > bar->_value) add(-1, -1 + 2 * bar->_trail, bar->height / 2, Color::Hex(0xFFFFFF), 11);
            if (bar->_value > 0) add(-1, -1 + 2 * bar->_value, bar->height / 2, bar->color, 12);
        }
    }
};
void BarSystem::OnEnabled() {
    static const bool joined = (RenderList::Get().contributors.push_back(&BarDrawing::Draw), true);
    (void)joined;
    Bars().push_back(this);
}
void BarSystem::OnDisabled() { std::erase(Bars(), this); }

constexpr float PopsUp = 0.05f, StaysUp = 0.25f, ComesBack = 1.25f; // seconds after a loss

void BarSystem::SetValue(float share) {
    const float before = std::exchange(_value, Clamp01(share));
    if (!tellsLosses || _value == before) return;
    _trail = std::max(_trail, _value);
    if (_value > before) return;
    _sinceLoss = 0;
    const float loss = _trail - _value;
    if (loss <= 0.05f || _sincePop < PopsUp) return;
    _popFrom = _size;
    _popTo = std::min(1 + loss * 5, 2.5f);
    _sincePop = 0;
}
void BarSystem::OnFrame() {
    if (!tellsLosses) return;
    const float before = _sinceLoss;
    _sinceLoss += Time::RealDelta();
    if (before < 1.2f) _trailStep = (_trail - _value) * 2; // gone in half a second
    else _trail = std::max(_value, _trail - _trailStep * Time::RealDelta());
    _sincePop += Time::RealDelta();
    if (_sincePop < PopsUp) _size = Lerp(_popFrom, _popTo, _sincePop / PopsUp);
    else _size = Lerp(_popTo, 1, Clamp01((_sincePop - StaysUp) / (ComesBack - StaysUp)));
}

void CarBodyArt::OnFirstFrame() {
    _car = Object().GetInParents<Car>();
    const auto* model = GetInChildren<Model>();
    _body = model ? &model->GetTransform() : &GetTransform();
    _height = _body->LocalPosition().y;
    _size = _body->LocalScale();
    _jaws.Find(Object());
    _pupilLeft = ModelJoint::Find(Object(), "pupil_l");
    _pupilRight = ModelJoint::Find(Object(), "pupil_r");
    if (_car) _lastHp = _car->CurrentHP();
}

void CarBodyArt::OnLateFrame() {
    if (!_car || Time::Delta() <= 0) return;
    const float delta = Time::Delta();
    const auto near = [delta](float& value, float target, float rate) { value += (target - value) * std::min(1.0f, delta * rate); };
    const bool isBiting = _car->EatAnimator && _car->EatAnimator->GetBool(GameConstants::AnimatorParam_IsAttack);
    const bool isTurbo = _car->TurboBite && _car->TurboBite->IsBiting();

    // Jaws rest a third open, stand wide for the turbo, and chew with a lunge at each bite.
    if (isBiting) {
        const float before = _chew;
        _chew = std::fmod(_chew + delta * chewing, 1.0f);
        if (_chew < before) _lunge = 1;
        _open = _chew < 0.35f ? _chew / 0.35f : _chew < 0.5f ? 1 : std::max(0.0f, 1 - (_chew - 0.5f) / 0.15f);
    } else {
        _chew = 0;
        near(_open, isTurbo ? 1.25f : 0.35f, 12);
    }
    near(_lunge, 0, 9);
    _jaws.Open(_open);

    const Vec3 velocity = _car->Rigidbody() ? _car->Rigidbody()->Velocity() : Vec3{};
    const Vec3 local = _car->GetTransform().InverseTransformDirection(velocity);
    near(_leanNow, std::clamp(local.x / 5, -1.0f, 1.0f) * lean, 10);
    near(_pitchNow, std::clamp(-local.z / 10, -0.6f, 1.0f) * 3, 6);
    if (!_car->OnGround()) _squash = std::min(_squash + delta, 0.25f);
    else near(_squash, 0, 14);
    const float flat = _car->OnGround() ? 1 - _squash * 0.6f : 1;
    _body->SetLocalPosition({0, _height, 0.2f * _lunge});
    _body->SetLocalRotation(Quat::Euler(_pitchNow - 4 * _lunge, 0, _leanNow));
    _body->SetLocalScale(_size * Vec3{1 / std::sqrt(flat * (1 + 0.08f * _lunge)), flat, 1 + 0.08f * _lunge});

    // A white flash for each bite. Jaws hurt in every step, but close four times a second.
    _sinceFlash += delta;
    if (_car->CurrentHP() < _lastHp && _sinceFlash > 0.25f) _sinceFlash = 0;
    _lastHp = _car->CurrentHP();
    const float flash = _sinceFlash < 0.08f ? 0.3f : 0;
    if (auto* model = GetInChildren<Model>(); model && model->Look().flash != flash) {
        MeshLook look = model->Look();
        look.flash = flash;
        model->SetLook(look);
    }

    if (!_pupilLeft.transform && !_pupilRight.transform) return;
    if (_car->isOnDisplay) { // eyes on the viewer
        if (!Camera::Main()) return;
        const Vec3 viewer = _car->GetTransform().InverseTransformPoint(Camera::Main()->GetTransform().Position());
        return LookAt(std::atan2(viewer.x, viewer.z) * RadToDeg, 30);
    }
    // Eyes on the nearest other car. They look about now and then, not all at once.
    if ((_gaze -= delta) <= 0) {
        _gaze = 0.2f;
        _prey = nullptr;
        float best = 144;
        for (IActor* actor : Fight::GetActors()) {
            const float distance = (actor->Position() - _car->Position()).SqrLength();
            if (distance >= best || distance < 0.01f || actor->Team() == _car->Team() || actor->IsDeath()) continue;
            best = distance;
            _prey = actor;
        }
    }
    float turn = 0;
    if (_prey) {
        const Vec3 way = _car->GetTransform().InverseTransformDirection(_prey->Position() - _car->Position());
        turn = std::atan2(way.x, way.z) * RadToDeg;
    }
    LookAt(turn, 0);
}
void CarBodyArt::LookAt(float turn, float down) {
    const Vec3 gaze = {down, std::clamp(turn, -30.0f, 30.0f), 0};
    _pupilLeft.Put({}, gaze);
    _pupilRight.Put({}, gaze);
}
