#include "game/shell/scene_jaws.h"

#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "game/ui/backdrop.h"

COMPONENT(SceneJaws)

namespace {
constexpr int AboveScreens = 91;            // canvas order; messages about network and saving are higher
constexpr float Outside = -120;             // height of the jaws at which even their teeth are off the screen
constexpr float LongestPicture = 1.0f / 30; // seconds; a new scene's first pictures take longer and would skip most of the animation

Ref<SceneJaws> theJaws;
}

void SceneJaws::Watch() {
    if (theJaws) return;
    SceneObject& object = SceneObject::Create("_sceneJaws");
    Scenes::MakePersistent(object);
    object.Add<Canvas>().order = AboveScreens;
    theJaws = &object.Add<SceneJaws>();
}

void SceneJaws::Close() {
    Watch();
    if (!theJaws->_isClosing) theJaws->Move(true);
}

void SceneJaws::Open() {
    if (theJaws && theJaws->_isClosing) theJaws->Move(false);
}

bool SceneJaws::AreShut() { return theJaws && theJaws->_isClosing && theJaws->_age >= CloseTime; }

void SceneJaws::OnCreated() {
    _fallback = &SceneObject::Create("Jaws", &GetTransform()).Add<Jaws>();
    _fallback->upper = _fallback->lower = Outside;
    Scenes::onLoaded.Add(*this, [this](const Scene& scene, LoadMode mode) {
        if (mode != LoadMode::Single) return;
        FindOwn(scene);
        _bite = 1;
        Move(false);
    });
    FindOwn(Scenes::Active());
    Show();
}

void SceneJaws::FindOwn(const Scene& scene) {
    _jaws = nullptr;
    _backdrop = nullptr;
    for (const auto& root : scene.Roots()) {
        if (!_backdrop) _backdrop = root->GetInChildren<Backdrop>();
        for (Jaws* jaws : root->GetAllInChildren<Jaws>())
            if (!_jaws && jaws->Object().Parent() && jaws->Object().Parent()->Get<Canvas>())
                _jaws = jaws; // jaws directly below a canvas; others belong to panels
    }
    _rest = _jaws ? _jaws->bite : 0;
}

void SceneJaws::Move(bool isClosing) {
    _isClosing = isClosing;
    _hasPlayedSound = false;
    _from = _bite;
    _age = 0;
    Show();
}

void SceneJaws::OnFrame() {
    const float time = _isClosing ? CloseTime : OpenTime;
    if (_age >= time || (!_isClosing && _backdrop && !_backdrop->IsDrawn())) return;
    if (!std::exchange(_hasPlayedSound, true)) Sound::PlayOnce(_isClosing ? "event:/UI/jaws_close" : "event:/UI/jaws_open");
    _age += _isClosing ? Time::RealDelta() : std::min(Time::RealDelta(), LongestPicture / float(Frame::PerPicture()));
    const float t = std::min(_age / time, 1.0f), left = 1 - t;
    _bite = _isClosing ? Lerp(_from, 1, t * t * t) : _from * left * left * left;
    Show();
}

void SceneJaws::Show() {
    if (_jaws) _jaws->bite = Lerp(_rest, 1, _bite);
    _fallback->bite = _bite;
    _fallback->isTouchable = _isClosing;
    _fallback->Object().SetActive(!_jaws && (_isClosing || _bite > 0));
}
