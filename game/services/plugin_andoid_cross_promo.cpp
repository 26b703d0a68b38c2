#include "game/services/plugin_andoid_cross_promo.h"

#include "engine/device/ads.h"
#include "engine/scene/scenes.h"

COMPONENT(PluginAndoidCrossPromo)

PluginAndoidCrossPromo& PluginAndoidCrossPromo::Instance() {
    static Ref<PluginAndoidCrossPromo> instance;
    if (!instance) {
        SceneObject& object = SceneObject::Create("_Cross");
        Scenes::MakePersistent(object);
        instance = &object.Add<PluginAndoidCrossPromo>();
    }
    return *instance;
}

void PluginAndoidCrossPromo::OnCreated() {
    CrossPromotion::onClosed.Add(*this, [this] { InvokeCloseCross(""); });
    CrossPromotion::onRewarded.Add(*this, [this] { InvokeRewardSuccess(""); });
}

void PluginAndoidCrossPromo::Init(const std::string& IDVideo, const std::string& IDPercent) {
    CrossPromotion::Start(IDVideo, IDPercent);
    _firstShow = false;
}

int PluginAndoidCrossPromo::ShowRate() const { return CrossPromotion::ShowRate(); }
bool PluginAndoidCrossPromo::IsReady() const { return CrossPromotion::IsReady(); }

bool PluginAndoidCrossPromo::ShowByRate(bool isRewarded) {
    if (_firstShow && currentshowRate < ShowRate()) {
        ++currentshowRate;
        return false;
    }
    currentshowRate = 0;
    return ShowForce(isRewarded);
}

bool PluginAndoidCrossPromo::ShowForce(bool isRewarded) {
    if (!IsReady()) return false;
    _firstShow = true;
    CrossPromotion::Show(isRewarded);
    return true;
}

void PluginAndoidCrossPromo::InvokeCloseCross(const std::string&) {
    if (const auto told = CloseCross) told(); // a copy: the callback may request the next video and replace it
    Start(LoadNext());
}
void PluginAndoidCrossPromo::InvokeRewardSuccess(const std::string&) {
    if (const auto told = RewardSuccess) told();
}

Routine PluginAndoidCrossPromo::LoadNext() {
    co_await RealSeconds(1);
    CrossPromotion::Load();
}
