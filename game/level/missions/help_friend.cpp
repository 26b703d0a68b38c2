#include "engine/scene/scenes.h"
#include "game/level/carried_objects.h"
#include "game/level/level_controller.h"
#include "game/level/road.h"

namespace {
/// Bring fuel to a friend, one canister at a time.
class HelpFriendMission : public Mission {
    void Build(Road& road) const override {
        const int canisters = int(TargetCount) + 1; // one to spare
        road.PutAt(road.pads.at(0), "things/friend_copter");
        if (road.BeginFarFrom(road.pads[0].position, 15) < canisters) road.LogShortage("spots away from the friend");
        road.Put("things/canister", canisters);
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

    /// True from picking up a canister until it's empty.
    bool IsCarried() const {
        return std::ranges::any_of(_canisters, [](const auto& canister) { return canister && canister->IsTaken(); });
    }

    std::vector<Ref<Canister>> _canisters;
    Ref<FriendCopter_ForMissionGas_HelpFriend> _friend;
};
const Mission::Kind<HelpFriendMission> kind("HelpFriend");
}
