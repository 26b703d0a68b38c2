#include "game/contracts/fight.h"

#include "engine/render/atmosphere.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "game/contracts/cars.h"

#include <algorithm>

namespace {
constexpr float StepAtFullPace = 0.02f; // length of a physics step at full pace, in seconds

enum class Play { Awaited, Runs, Over };
struct State {
    Ref<AbstractFight> fight;
    Play play{};
    std::vector<Ref<IActor>> joined;
    Event<IActor&> onNewActor;
    Event<const Fight::Kill&> onKill;
    Ref<Atmosphere> dimmed;
    float lightStart = 1; // sun strength before dimming
};
State& Now() {
    static State state;
    return state;
}
}

// The current fight

void AbstractFight::OpenFight() {
    Now().fight = this;
    Now().play = Play::Awaited;
}
void AbstractFight::BeginPlay() {
    if (Now().fight == this && !Fight::IsOver()) Now().play = Play::Runs;
}
void AbstractFight::EndPlay() {
    if (Now().fight == this) Now().play = Play::Over;
}

bool Fight::IsGamePlay() {
    const State& now = Now();
    return now.play == Play::Runs && !Hold::_all.stopsPlay && now.fight;
}
bool Fight::IsOver() { return Now().play == Play::Over && Now().fight; }
bool Fight::IsFreezeTime() { return Hold::_all.stopsClock; }

ActorList Fight::GetActors() {
    State& now = Now();
    ActorList actors = now.fight ? now.fight->GetActors() : ActorList();
    for (const auto& actor : now.joined)
        if (actor) actors.push_back(actor.Get());
    return actors;
}
std::vector<IBonus*> Fight::GetBonuses() { return Now().fight ? Now().fight->GetBonuses() : std::vector<IBonus*>(); }
Car_Enemy* Fight::CreateEnemyByType(Pool::Enemy type, Vec3 position, const Quat& rotation) {
    return Now().fight ? Now().fight->CreateEnemyByType(type, position, rotation) : nullptr;
}
void Fight::AddActor(IActor& actor) {
    auto& joined = Now().joined;
    std::erase_if(joined, [](const Ref<IActor>& each) { return !each; });
    joined.push_back(&actor);
}
Event<IActor&>& Fight::onNewActor() { return Now().onNewActor; }
Event<const Fight::Kill&>& Fight::onKill() { return Now().onKill; }

void Fight::SetDecelerating(bool on, float deltaSpeed) {
    for (IActor* actor : GetActors()) {
        auto* car = dynamic_cast<IDecelerable*>(actor);
        if (!car || actor->CurrentActorType() == ActorType::Player) continue;
        on ? car->DoDeceleration(deltaSpeed) : car->DisableDeceleration();
    }
}

Event<BoomsHandler::Data>& BoomsHandler::onBoom() {
    static Event<Data> event;
    return event;
}

// The class `Hold`

namespace {
Atmosphere* CentralLight() {
    const auto lights = Scenes::FindAll<Atmosphere>();
    return lights.empty() ? nullptr : lights.back();
}
/// Limits the sun's strength to `light`, or restores the original strength if `light` is infinite.
void Dim(float light) {
    State& now = Now();
    if (now.dimmed) now.dimmed->GetPlace().scenery.sunStrength = now.lightStart;
    if (std::isinf(light)) now.dimmed = nullptr;
    else if (!now.dimmed) now.dimmed = CentralLight(); // cached, since fades call this function every frame
    if (!now.dimmed) return;
    float& strength = now.dimmed->GetPlace().scenery.sunStrength;
    now.lightStart = strength;
    strength = std::min(strength, light);
}
}

float Fight::GetLightStart() {
    if (Now().dimmed) return Now().lightStart;
    Atmosphere* light = CentralLight();
    return light ? light->GetPlace().scenery.sunStrength : 1;
}

Fight::Hold* Fight::Hold::_first = nullptr;
Fight::Hold::What Fight::Hold::_all;

void Fight::Hold::Apply() {
    What combined;
    for (const Hold* hold = _first; hold; hold = hold->_next) {
        combined.stopsPlay |= hold->_what.stopsPlay;
        combined.stopsClock |= hold->_what.stopsClock;
        combined.timeScale = std::min(combined.timeScale, hold->_what.timeScale);
        combined.maxSunStrength = std::min(combined.maxSunStrength, hold->_what.maxSunStrength);
    }
    const auto before = std::exchange(_all, combined);
    if (combined.timeScale != before.timeScale) {
        Time::SetScale(combined.timeScale);
        Time::SetStep(StepAtFullPace * combined.timeScale);
    }
    if (combined.maxSunStrength != before.maxSunStrength) Dim(combined.maxSunStrength);
}

void Fight::Hold::Set(const What& what) {
    if (!std::exchange(_isHolding, true)) _next = std::exchange(_first, this);
    _what = what;
    Apply();
}
void Fight::Hold::Release() {
    if (!std::exchange(_isHolding, false)) return;
    Hold** at = &_first;
    while (*at != this) at = &(*at)->_next;
    *at = _next;
    _what = {};
    Apply();
}

static const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] {
    Now() = {};
    Fight::handlersOnAddResource.clear();
});
