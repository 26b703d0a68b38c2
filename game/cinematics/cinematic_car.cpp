#include "game/cinematics/cinematic_car.h"

#include "engine/core/text.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "game/data/config/cars.h"
#include "game/data/progress/game_section.h"

#include <algorithm>
#include <iterator>

COMPONENT(CinematicCar)

void CinematicCar::SetArt(const std::string& path) {
    GetTransform().DestroyChildren();
    Templates::Make(path, &GetTransform());
    const std::string name = path.substr(path.find('/') + 1);
    if (_voice) _voice->SetEvent(Format("event:/Actors/{}/{}/{}", _isPlayer ? "Player" : "Enemies", name, _says));
}

void CinematicCar::PrepareAll(SceneObject& film) {
    std::vector<ModelKey> models;
    for (auto* car : film.GetAllInChildren<CinematicCar>()) std::ranges::copy(car->Prepare(), std::back_inserter(models));
    Models::Prepare(models); // loads all of them in parallel, before the scene starts
}

std::vector<ModelKey> CinematicCar::Prepare() {
    if (const auto* car = _isPlayer ? CarsData::Instance().GetCarData(Progress::game().CurrentCarId) : nullptr) SetArt(car->pathOnlyArt);
    std::vector<ModelKey> models;
    for (auto* model : Object().GetAllInChildren<Model>()) {
        model->SetDetail(ModelDetail::Fine);
        models.push_back({.file = model->File(), .detail = ModelDetail::Fine});
    }
    return models;
}

void CinematicCar::OnFirstFrame() {
    _jaws.Find(Object());
    _eyes.Find(Object());
    _wheels = &Object().Add<Car_WheelsArt_Controller>();
    _last = GetTransform().Position();
    _ahead = GetTransform().Forward();
}

bool CinematicCar::Animate(AnimatedProperty property, AnimatedValue& value) { return property == AnimatedProperty::Fill && value.Take(_open); }

void CinematicCar::OnLateFrame() {
    _jaws.Open(_open);
    _eyes.LookAtViewer(GetTransform());
    constexpr float Shut = 0.15f, // jaws that are open less than this count as shut
        Fast = 1.5f;              // closing speed below which the jaws make no sound, in 1/s
    const float closed = std::exchange(_openBefore, _open) - _open;
    if (_open < Shut && _open + closed >= Shut && closed > Fast * Time::Delta())
        Sound::PlayOnce("event:/Actors/Player/Mechanics/chew", GetTransform().Position());
    constexpr float WheelRadius = 0.31f, Wheelbase = 1.2f, // units
        Steepest = 30;                                     // largest steering angle in degrees
    const Vec3 now = GetTransform().Position(), ahead = GetTransform().Forward();
    const float distance = Dot(now - std::exchange(_last, now), ahead);
    const float turned = SignedAngle(std::exchange(_ahead, ahead), ahead, GetTransform().Up());
    if (std::abs(distance) > 0.001f)
        _wheels->SetTargetRotateTurn(std::clamp(std::atan(Wheelbase * turned * DegToRad / distance) * RadToDeg, -Steepest, Steepest));
    _wheels->Roll(distance, WheelRadius);
}
