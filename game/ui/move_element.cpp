#include "game/ui/move_element.h"

#include "engine/scene/time.h"
#include "game/contracts/game_states.h"
#include "game/contracts/markers.h"
#include "game/data/config/icons.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/ui/pictures.h"

#include <algorithm>

COMPONENT(UI_MoveElement)
COMPONENT(UI_MoveElementSystem)

void UI_MoveElement::Init(const SerializedEnum& type, bool keepsPicture) {
    if (!keepsPicture) Pictures::Show(*Ico, ProxyEnumData::GetSpriteBy(type, -1));
    GameFuncs::Instance().DoActionAfterTime(2, [] {
        const bool isGarage = Game::currentGameScene == Game::Scenes::Garage, isMap = Game::currentGameScene == Game::Scenes::Map;
        if (isGarage && GarageMarkerSystem()) GarageMarkerSystem()->ReInit();
        if (isMap && MapMarkerSystem()) MapMarkerSystem()->ReInit();
    });
}

void UI_MoveElementSystem::OnEnabled() {
    objMove->Object().SetActive(false);
    if (startMoveInEnableObject) Start(StartAutomatically());
}

Routine UI_MoveElementSystem::StartAutomatically() {
    co_await Frames(3); // everything is laid out by then
    Init({}, IfUseStartMoveInEnableObject_Finish->Center(), IfUseStartMoveInEnableObject_Start->Center());
    StartMove();
}

void UI_MoveElementSystem::Init(const SerializedEnum& type, Vec2 destination, Vec2 origin) {
    _reverseMove = destination.x < origin.x;
    _left = _reverseMove ? destination : origin;
    _span = (_reverseMove ? origin : destination) - _left;
    moveElement->Init(type, startMoveInEnableObject);
    _flight.Stop();
    objMove->Object().SetActive(false);
}

void UI_MoveElementSystem::StartMove() {
    if (Game::currentGameScene == Game::Scenes::Map) return;
    _flight.Stop();
    _flight = Start(Fly());
}

Routine UI_MoveElementSystem::Fly() {
    co_await NextFrame();
    objMove->Object().SetActive(true);
    const float first = curveMove.at(0).x, last = curveMove.back().x, span = _reverseMove ? first - last : last - first;
    float x = _reverseMove ? last : first;
    for (float t = 0; t < timeMove; t += Time::Delta()) {
        objMove->GetTransform().SetLocalScale(Vec3::One() * Evaluate(curveScale, t / timeMove));
        const float y = Evaluate(curveMove, x);
        objMove->MoveTo(_left + _span * Vec2{x, y});
        if (x < 0 || y < 0) objMove->Object().SetActive(false); // if the icon leaves the area between start and destination, it stays hidden
        co_await NextFrame();
        x += span / timeMove * Time::Delta();
    }
    objMove->Object().SetActive(false);
}

float UI_MoveElementSystem::Evaluate(const Curve& curve, float x) {
    const auto next = std::ranges::find_if(curve, [&](Vec2 key) { return key.x > x; });
    if (next == curve.end()) return curve.empty() ? 0 : curve.back().y;
    if (next == curve.begin()) return next->y;
    // Smooth curve: the slope at a key is that of the line from the previous key to the next.
    const auto slope = [&](auto key) {
        const Vec2 before = key == curve.begin() ? *key : *(key - 1), after = key + 1 == curve.end() ? *key : *(key + 1);
        return (after.y - before.y) / (after.x - before.x);
    };
    const auto last = next - 1;
    const float width = next->x - last->x, t = (x - last->x) / width, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * last->y + (t3 - 2 * t2 + t) * width * slope(last) + (3 * t2 - 2 * t3) * next->y + (t3 - t2) * width * slope(next);
}
