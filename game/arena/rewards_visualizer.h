#pragma once

#include "game/arena/users.h"
#include "game/data/config/icons.h"
#include "game/data/config/leagues.h"
#include "game/ui/icon_values.h"
#include "game/ui/ierarchy_items.h"

/// The rewards of a league: an icon for each, with its amount.
class RewardsVisualizer {
public:
    void UpdateVisual(const LeaguesConfig::Data::RewardList& rewards) {
        _rewards.DestroyAll();
        for (const auto& [kind, reward] : rewards.Items()) {
            ItemIcoValue& item = _rewards.CreateNewItem();
            const std::string picture = ProxyEnumData::GetSpriteBy(kind, reward.id);
            if (!kind.Is<PlayerIcons>()) item.SetIco(picture);
            else if (kind.As<PlayerIcons>() == PlayerIcons::AvaIcon) item.SetAvatar(picture);
            else item.SetFrame(picture, GameBase::usersRepository().GetCurrent()->Ico());
            const bool isCounted = reward.count != 1 || (_tellsSingles && !kind.Is<PlayerIcons>());
            item.SetText(isCounted ? std::to_string(reward.count) : "");
        }
    }
    FIELDS(_rewards, _tellsSingles)

private:
    IerarchyItems<ItemIcoValue> _rewards;
    bool _tellsSingles = false;
};
