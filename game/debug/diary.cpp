#include "game/debug/diary.h"

#include "engine/animation/animator.h"
#include "engine/core/text.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/store/json.h"
#include "game/data/config/game_constants.h"
#include "game/level/level_controller.h"

#include <cstdio>

using DamageType = Contracts::Car::DamageType;

namespace {
constexpr float SlowSpeed = 1.2f; // whoever is slower doesn't get on
constexpr float Pause = 0.5f;     // seconds without a bite that end a meal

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
bool IsHostile(const IActor& actor, const IActor& own) {
    const ActorType type = actor.CurrentActorType();
    return actor.Team() != own.Team() && type != ActorType::Civil && type != ActorType::Static && !actor.IsDeath();
}
}

Diary::Diary(AbstractLevelController& level, Car& own) : _level(&level), _own(&own) {
    for (IActor* actor : Fight::GetActors()) Watch(*actor);
    Fight::onNewActor().Add(*this, [this](IActor& actor) {
        Write("{} comes, {} away{}", Name(&actor), Distance(actor.Position(), _own->Position()), IsInPicture(actor) ? "" : ", unseen");
        Watch(actor);
    });
    level.onEndGame().Add(*this, [this] { End(); });
}

template<class... Arguments> void Diary::Write(std::string_view pattern, const Arguments&... arguments) {
    char time[20];
    std::snprintf(time, sizeof time, "%7.2f ", double(_summary.time));
    _text += time + Format(pattern, arguments...) + '\n';
}

void Diary::Watch(IActor& actor) {
    actor.onTakeDamage().Remove(*this); // pooled cars come again
    actor.onTakeDamage().Add(*this, [this, &actor](IActor* attacker, DamageType type, float amount) { NoteDamage(actor, attacker, type, amount); });
}

void Diary::NoteDamage(IActor& victim, IActor* attacker, DamageType type, float amount) {
    const IActor* own = _own.Get();
    const bool isBite = type == DamageType::Eat && attacker;
    if (&victim == own) {
        _summary.damage += amount;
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

void Diary::Note(float seconds) {
    if (_hasEnded || !_own || !Fight::IsGamePlay() || _own->IsDeath()) return;
    _summary.time += seconds;
    if (!Fight::IsFreezeTime()) _summary.clock += seconds;
    EndMeals(Pause);
    const Body* body = _own->Rigidbody();
    const bool stands = !Fight::IsFreezeTime() && body && body->Velocity().Flat().Length() < SlowSpeed;
    if (!stands && _standing > 1) Write("stood for {} s at {}, {}", _standing, _own->Position().x, _own->Position().z);
    _standing = stands ? _standing + seconds : 0;
    _summary.pinned = std::max(_summary.pinned, _standing);
    if (_standing > 0) _summary.stood += seconds;
    if (_summary.seen < 0 &&
        std::ranges::any_of(_level->GetActors(), [&](const IActor* actor) { return IsHostile(*actor, *_own) && IsInPicture(*actor); }))
        _summary.seen = _summary.time;
    if (_summary.bite < 0 && _own->EatAnimator && _own->EatAnimator->GetBool(GameConstants::AnimatorParam_IsAttack)) _summary.bite = _summary.time;
    _summary.health = _own->CurrentHP() / _own->MaxHP();
}

void Diary::End() {
    if (std::exchange(_hasEnded, true)) return;
    EndMeals(0);
    if (const auto* level = dynamic_cast<const Level_Controller*>(_level.Get()); level && level->Missions) {
        _summary.won = level->Missions->MainMission().IsCompleted;
        _summary.stars = _summary.won ? level->Missions->getCountStarIHaveIsNow() : 0;
    }
    _summary.drowned = _own->IsDeath() && _summary.health > 0.2f;
}

std::string Diary::Text() const { return _text + Json::Write(_summary) + '\n'; }
