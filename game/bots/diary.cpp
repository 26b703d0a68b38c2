#include "game/bots/diary.h"

#include "engine/animation/animator.h"
#include "engine/core/text.h"
#include "engine/physics/body.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/store/json.h"
#include "game/actors/car.h"
#include "game/data/config/game_constants.h"
#include "game/level/level_controller.h"

#include <cstdio>

using DamageType = Contracts::Car::DamageType;

namespace {
constexpr float SlowSpeed = 1.2f; // units per second; anything slower counts as standing still
constexpr float Pause = 0.5f;     // seconds without a bite that end a series of bites

std::string Name(const IActor* actor) {
    const auto* component = dynamic_cast<const Component*>(actor);
    return component ? component->Object().Name() : "something";
}
bool IsInPicture(const IActor& actor) {
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const Vec3 pixel = camera->WorldToScreen(actor.Position());
    return pixel.z > 0 && pixel.x > 0 && pixel.x < float(Renderer::Width()) && pixel.y > 0 && pixel.y < float(Renderer::Height());
}
/// True if a line hits the box around a car with its claws and wheels. The line starts at `from`; if `isEndless`, it extends backward
/// as well.
bool Meets(const Car& car, Vec3 from, Vec3 offset, bool isEndless) {
    constexpr Vec3 Low{-1, 0, -1.2f}, High{1, 1, 1.2f};
    const Vec3 begin = car.GetTransform().InverseTransformPoint(from), along = car.GetTransform().InverseTransformPoint(from + offset) - begin;
    float enter = isEndless ? -1e9f : 0, leave = 1e9f;
    for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
        const float step = std::abs(along.*axis) < 1e-6f ? 1e-6f : along.*axis;
        const auto [first, last] = std::minmax({(Low.*axis - begin.*axis) / step, (High.*axis - begin.*axis) / step});
        enter = std::max(enter, first);
        leave = std::min(leave, last);
    }
    return enter < leave;
}
/// Returns the fraction of a car that others cover, as seen by the camera, or from above if `camera` is null.
float Covered(const Car& car, std::span<const Car* const> others, const Camera* camera) {
    int covered = 0, all = 0;
    for (const float x : {-0.8f, -0.4f, 0.0f, 0.4f, 0.8f})
        for (const float z : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f}) {
            const Vec3 point = car.GetTransform().TransformPoint({x, 0.4f, z}),
                       toCamera = camera ? camera->GetTransform().Position() - point : Vec3::Up();
            covered += std::ranges::any_of(others, [&](const Car* other) { return Meets(*other, point, toCamera, !camera); });
            ++all;
        }
    return float(covered) / float(all);
}
bool IsHostile(const IActor& actor, const IActor& own) {
    const ActorType type = actor.CurrentActorType();
    return actor.Team() != own.Team() && type != ActorType::Civil && type != ActorType::Static && !actor.IsDeath();
}
}

Diary::Diary(AbstractLevelController& level, Car& own) : _level(&level), _car(&own) {
    for (IActor* actor : Fight::GetActors()) Watch(*actor);
    Fight::onNewActor().Add(*this, [this](IActor& actor) {
        Write("{} comes, {} away{}", Name(&actor), Distance(actor.Position(), _car->Position()), IsInPicture(actor) ? "" : ", unseen");
        Watch(actor);
    });
    Fight::onKill().Add(*this, [this](const Fight::Kill& kill) {
        if (&kill.victim != _car.Get() || kill.hit.type != DamageType::Water) return;
        _summary.drowned = true;
        Write("drowned at {}, {}", _car->Position().x, _car->Position().z);
    });
    level.onEndGame.Add(*this, [this] { End(); });
}

template<class... Arguments> void Diary::Write(std::string_view pattern, const Arguments&... arguments) {
    char time[20];
    std::snprintf(time, sizeof time, "%7.2f ", double(_summary.time));
    _text += time + Format(pattern, arguments...) + '\n';
}

void Diary::Watch(IActor& actor) {
    actor.onTakeDamage().Remove(*this); // a pooled actor may still have this listener from its last use
    actor.onTakeDamage().Add(*this, [this, &actor](IActor* attacker, DamageType type, float amount) { NoteDamage(actor, attacker, type, amount); });
}

void Diary::NoteDamage(IActor& victim, IActor* attacker, DamageType type, float amount) {
    const IActor* own = _car.Get();
    const bool isBite = type == DamageType::Eat && attacker;
    if (&victim == own) {
        _summary.damage += amount;
        _summary.bites += isBite;
        if (_standing > 0) _summary.damageStanding += amount;
        if (!isBite) Write("hurt by {} ({}): {}", Name(attacker), EnumName(type), amount);
    } else if (attacker != own) return;
    if (isBite) NoteBite(*attacker, victim, amount);
    if (&victim == own || !victim.IsDeath()) return;
    const bool isEaten = type == DamageType::Eat || type == DamageType::EatTuboBite;
    ++_summary.kills;
    _summary.teeth += isEaten;
    Write("killed {} ({})", Name(&victim), EnumName(type));
}

void Diary::NoteBite(const IActor& eater, const IActor& victim, float amount) {
    const int from = eater.GetGameObjectInstanceID(), whom = victim.GetGameObjectInstanceID();
    auto meal = std::ranges::find_if(_meals, [&](const Meal& each) { return each.eater == from && each.victim == whom; });
    if (meal == _meals.end())
        meal = _meals.insert(meal, {from, whom, Format("{} bit {}", Name(&eater), Name(&victim)), _summary.time, _summary.time, 0});
    meal->last = _summary.time;
    meal->eaten += amount;
}
void Diary::EndMeals(float silence) {
    for (const Meal& meal : _meals)
        if (_summary.time - meal.last >= silence) Write("{} for {} s: {}", meal.what, meal.last - meal.begin, meal.eaten);
    std::erase_if(_meals, [&](const Meal& meal) { return _summary.time - meal.last >= silence; });
}

void Diary::NoteCrowd(float seconds) {
    constexpr float Reach = 4, Covers = 1 / 3.0f;
    std::vector<const Car*> hunters;
    for (const IActor* actor : _level->GetActors())
        if (const auto* car = dynamic_cast<const Car*>(actor);
            car && IsHostile(*car, *_car) && car->Rigidbody() && !car->Rigidbody()->IsKinematic() && Distance(car->Position(), _car->Position()) < 12)
            hunters.push_back(car);
    const size_t near = size_t(std::ranges::count_if(hunters, [&](const Car* car) { return Distance(car->Position(), _car->Position()) < Reach; }));
    if (_summary.near.size() <= near) _summary.near.resize(near + 1);
    _summary.near[near] += seconds;
    const auto isHeap = [&](const Car* const& one) {
        return std::ranges::any_of(hunters, [&](const Car* const& other) {
            return one != other && Distance(one->Position(), other->Position()) < 4 && Covered(*one, {&other, 1}, nullptr) > Covers;
        });
    };
    if (std::ranges::any_of(hunters, isHeap)) _summary.heaped += seconds;
    if (const Camera* camera = Camera::Main(); camera && Covered(*_car, hunters, camera) > Covers) _summary.hidden += seconds;
    if (const auto* player = dynamic_cast<const ICarPlayer*>(_car.Get())) {
        _summary.turbo += (std::max(0.0f, player->CurrentTurbo()) - _summary.turbo) * seconds / _summary.time;
        if (player->CurrentTurbo() < 10) _summary.empty += seconds;
    }
}

void Diary::Note(float seconds) {
    if (_car && _car->IsDeath()) _summary.wrecked = true;
    if (_hasEnded || !_car || !Fight::IsGamePlay() || _car->IsDeath()) return;
    _summary.time += seconds;
    if (!Fight::IsFreezeTime()) _summary.clock += seconds;
    EndMeals(Pause);
    NoteCrowd(seconds);
    const Body* body = _car->Rigidbody();
    const bool stands = !Fight::IsFreezeTime() && body && body->Velocity().Flat().Length() < SlowSpeed;
    if (!stands && _standing > 1) Write("stood for {} s at {}, {}", _standing, _car->Position().x, _car->Position().z);
    _standing = stands ? _standing + seconds : 0;
    _summary.pinned = std::max(_summary.pinned, _standing);
    if (_standing > 0) _summary.stood += seconds;
    if (_summary.seen < 0 &&
        std::ranges::any_of(_level->GetActors(), [&](const IActor* actor) { return IsHostile(*actor, *_car) && IsInPicture(*actor); }))
        _summary.seen = _summary.time;
    if (_summary.bite < 0 && _car->EatAnimator && _car->EatAnimator->GetBool(GameConstants::AnimatorParam_IsAttack)) _summary.bite = _summary.time;
    _summary.health = _car->CurrentHP() / _car->MaxHP();
}

void Diary::End() {
    if (std::exchange(_hasEnded, true)) return;
    EndMeals(0);
    if (const auto* level = dynamic_cast<const Level_Controller*>(_level.Get())) {
        _summary.won = level->Missions->MainMission().IsCompleted;
        _summary.stars = _summary.won ? level->Missions->getCountStarIHaveIsNow() : 0;
    }
}

std::string Diary::Text() const { return _text + Json::Write(_summary) + '\n'; }
