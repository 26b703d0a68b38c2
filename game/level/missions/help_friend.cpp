#include "engine/scene/scenes.h"
#include "game/level/carried_objects.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Bring fuel to a friend, one canister at a time.
class HelpFriendMission : public Mission {
    void Build(ObjectPlacer& placer) const override {
        const int canisters = int(TargetCount) + 1; // one to spare
        placer.PutAt(placer.pads.at(0), "things/friend_copter");
        if (placer.BeginFarFrom(placer.pads[0].position, 15) < canisters) placer.LogShortage("spots away from the friend");
        placer.Put("things/canister", canisters);
    }
    void Begin(Level_Controller&) override {
        for (auto* canister : Scenes::FindAll<Canister>()) _canisters.push_back(canister);
        _friend = Scenes::FindFirst<FriendCopter_ForMissionGas_HelpFriend>();
        if (!_friend) return;
        _friend->WaitForFuel(TargetCount);
        _friend->onRefuel.Add(*this, [this] { Count(); });
    }
    Objects Targets() override {
        if (IsCarried()) return _friend ? Objects{&_friend->Object()} : Objects();
        Objects full;
        for (const auto& canister : _canisters)
            if (canister) full.push_back(&canister->Object());
        return full;
    }
    std::string HintIcon() const override { return IsCarried() ? Picture() : "tint"; }

    /// True from the moment the player picks up a canister until the friend has received its fuel.
    bool IsCarried() const {
        return std::ranges::any_of(_canisters, [](const auto& canister) { return canister && canister->IsTaken(); });
    }

    std::vector<Ref<Canister>> _canisters;
    Ref<FriendCopter_ForMissionGas_HelpFriend> _friend;
};
const Mission::Registration<HelpFriendMission> registration("HelpFriend");
}
