#include "game/cinematics/cinematic.h"

#include "engine/scene/scenes.h"
#include "engine/sound/sound.h"
#include "game/cinematics/cinematic_car.h"
#include "game/contracts/actors.h"
#include "game/level/collectibles.h"
#include "game/level/traps/trap.h"
#include "game/weapons/hits.h"

COMPONENT(Cinematic)
COMPONENT(LevelCinematic)

void Cinematic::OnCreated() { CinematicCar::PrepareAll(*_film); }

void Cinematic::Init(std::function<void()> onCinematicEnd) {
    _onCinematicEnd = std::move(onCinematicEnd);
    _film->SetActive(true);
    // Centers fog and shadows on the scene's focus, as long as the focus exists.
    if (const auto lights = Scenes::FindAll<Atmosphere>(); !lights.empty()) lights.back()->SetFocus(_focus.Get());
    GetAnimator().Marker("end").onEnter.Add(*this, [this] { OnCinematicEnd(); });
    GetAnimator().Play("play");
}

void Cinematic::OnCinematicEnd() {
    if (std::exchange(_isEndCinematic, true)) return;
    if (const auto onEnd = std::exchange(_onCinematicEnd, {})) onEnd(); // must be last: the callback may destroy this object
}

void FallSilent(SceneObject& film) {
    for (auto* emitter : film.GetAllInChildren<SoundEmitter>()) {
        emitter->Cut();
        emitter->SetEnabled(false); // otherwise the sound would restart while the scene is still visible
    }
}

void LevelCinematic::Play(std::function<void()> onCinematicEnd) {
    constexpr float SetSize = 12, // distance in units up to which small props are hidden
        Sight = 50;               // actors, traps and pickups this close are hidden, since they could be in view
    const auto clear = [this](const auto& objects, float size) {
        for (auto* object : objects)
            if (auto* component = dynamic_cast<Component*>(object);
                component && Distance(component->GetTransform().Position(), GetTransform().Position()) < size)
                _hidden.push_back(&component->Object());
    };
    clear(Scenes::FindAll<IActor>(), Sight);
    clear(Scenes::FindAll<Trap>(), Sight);
    clear(Scenes::FindAll<CollectibleObject_Place>(), Sight);
    clear(Scenes::FindAll<BaseCollectible>(), Sight);
    clear(Scenes::FindAll<IBlastable>(), SetSize); // small props that could block the camera, e.g. mushrooms
    for (const auto& each : _hidden) each->SetActive(false);
    Init(std::move(onCinematicEnd));
}

void LevelCinematic::Leave() {
    for (const auto& each : _hidden)
        if (each && _moment != Moment::BossDefeat) each->SetActive(true); // actors would be heard in the scene after a boss's defeat
    Object().Destroy();
}

void LevelCinematic::Skip() {
    FallSilent(Object());
    GetAnimator().Play("camera_idle");
    OnCinematicEnd();
}
