#include "game/debug/test_drawing.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "game/actors/car_civil.h"
#include "game/actors/car_enemy.h"
#include "game/shell/game.h"

#include <numeric>

COMPONENT(StaticObject)
COMPONENT(ResourcesAndCollectible)
COMPONENT(Test_Drawing)
COMPONENT(TESTOFFOBJETCS)
COMPONENT(TESTQUALITY)
COMPONENT(ForTest)
COMPONENT(FPSCounter)
COMPONENT(TestGamePlayFPS)

void Test_Drawing::OnFirstFrame() {
    Scenes::Load(level, LoadMode::Additive);
    Start(Mark());
}
Routine Test_Drawing::Mark() {
    SceneObject* scenery = nullptr;
    while (!(scenery = Scenes::FindObject("Scenery"))) co_await NextFrame();
    auto& mark = scenery->Add<StaticObject>();
    for (auto* part : scenery->GetAllInChildren<MeshRenderer>()) mark.sst.push_back(part);
    if (SceneObject* floor = scenery->Parent()->Find("Floor")) mark.grn.push_back(floor);
}

namespace {
/// Returns a function that switches a kind of object off and on. `false` turns off everything that is on, `true` turns the same things
/// on again.
template<class T, class IsOn, class Set> std::function<void(bool)> Switch(IsOn isOn, Set set) {
    return [isOn, set, off = std::vector<Ref<T>>()](bool on) mutable {
        if (!on) {
            off.clear();
            for (T* each : Scenes::FindAll<T>())
                if (isOn(*each)) off.push_back(each);
        }
        for (const auto& each : off)
            if (each) set(*each, on);
    };
}
template<class T> std::function<void(bool)> SwitchObjects() {
    return Switch<T>([](const T&) { return true; }, [](T& each, bool on) { each.Object().SetActive(on); });
}
}

void TESTOFFOBJETCS::OnCreated() {
    statObj->onChanged.Add(*this, SwitchObjects<StaticObject>());
    Bonuses->onChanged.Add(*this, SwitchObjects<ResourcesAndCollectible>());
    Enemy->onChanged.Add(*this, SwitchObjects<Car_Enemy>());
    CIvil->onChanged.Add(*this, SwitchObjects<Car_Civil>());
    outline->onChanged.Add(
        *this, Switch<MeshRenderer>([](const MeshRenderer& mesh) { return mesh.hasInk; }, [](MeshRenderer& mesh, bool on) { mesh.hasInk = on; }));
    outlineStatic->onChanged.Add(*this, [](bool isOn) {
        for (const auto* object : Scenes::FindAll<StaticObject>(Scenes::Which::All))
            for (const auto& mesh : object->sst) mesh->hasInk = isOn;
    });
    ground->onChanged.Add(*this, [](bool isOn) {
        for (const auto* object : Scenes::FindAll<StaticObject>(Scenes::Which::All))
            for (const auto& part : object->grn) part->SetActive(isOn);
    });
}

void TESTQUALITY::OnCreated() {
    outliners->onChanged.Add(*this, Renderer::SetInk);
    shadow->onChanged.Add(*this, Renderer::SetShadows);
}
void TESTQUALITY::OnDestroyed() { Game::SetShadowsAndOutlines(); }

ForTest::ForTest()
    : _showMeshes(
          Switch<MeshRenderer>([](const MeshRenderer& mesh) { return mesh.IsEnabled(); }, [](MeshRenderer& mesh, bool on) { mesh.SetEnabled(on); })),
      _castShadows(Switch<MeshRenderer>([](const MeshRenderer& mesh) { return mesh.castsShadow; },
                                        [](MeshRenderer& mesh, bool on) { mesh.castsShadow = on; })) {}
void ForTest::OnFrame() {
    if (Input::KeyUp("Q")) _showMeshes(_isEnableMeshRender = !_isEnableMeshRender);
    if (Input::KeyUp("E")) _castShadows(_isEnableShadow = !_isEnableShadow);
}

void FPSCounter::OnFrame() {
    if (Time::Delta() > 0) _fps = int(1 / (Time::Delta() * float(Frame::PerPicture()))); // no time passes while the game is paused
    _lastFps[_indexLastFPS] = _fps;
    _indexLastFPS = (_indexLastFPS + 1) % _lastFps.size();
}
int FPSCounter::AvrFPS() const { return std::accumulate(_lastFps.begin(), _lastFps.end(), 0) / int(_lastFps.size()); }

void TestGamePlayFPS::SetUrpScale(int level) { Game::SetUrpScale(level, true); }
void TestGamePlayFPS::OnFrame() { _txtFPS->SetText(Format("{} FPS\n{} draw calls", _fpsCounter->AvrFPS(), Renderer::LastCounts().drawCalls)); }
