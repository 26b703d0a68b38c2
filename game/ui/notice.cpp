#include "game/ui/notice.h"

#include "engine/core/log.h"
#include "engine/scene/scenes.h"

COMPONENT(Notice)

Ref<Notice> Notice::Show(const std::string& title, const std::string& text) {
    Log::Warning("{}: {}", title, text);
    SceneObject* made = Templates::Make("notice");
    if (!made) return {};
    Scenes::MakePersistent(*made);
    auto* notice = made->Get<Notice>();
    notice->_title->SetText(title);
    notice->_say->SetText(text);
    return notice;
}

void Notice::OnCreated() {
    _ok->onClick.Add(*this, [this] { Object().Destroy(); });
}
