#include "game/map/recurring/gift_tile.h"

#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_states.h"
#include "game/contracts/garage.h"
#include "game/contracts/rewards.h"
#include "game/data/config/equipment.h"
#include "game/data/garage_transactions.h"
#include "game/foundation/localization.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/ui/pictures.h"

COMPONENT(GiftTile)

void TellStored(std::span<const Reward> rewards) {
    std::string names;
    for (const Reward& reward : rewards) {
        const bool isBox = reward.box != Reward::BoxType::none, isItem = !isBox && reward.type == Reward::Type::Equipment;
        const auto* item = isItem ? EquipmentsManager::GetAbstractEquipmentBy(reward.equipment, reward.id) : nullptr;
        if (!isBox && !item) continue;
        if (!names.empty()) names += ", ";
        names += Localizator::ByKey(isBox ? "BOX_" + EnumName(reward.box) : item->Name);
        if (reward.count > 1) names += " ×" + std::to_string(reward.count);
    }
    if (!names.empty()) GameFuncs::ShowMessage(Localizator::ByKey("IN GARAGE *", names));
}

bool PresentRewards(std::span<const Reward> rewards, Reward::BoxType from, std::function<void()> onClose) {
    bool isShown = false;
    std::vector<Reward> inTurn(rewards.begin(), rewards.end());
    const auto cars = std::ranges::stable_partition(inTurn, [](const Reward& reward) { return reward.type != Reward::Type::Car; });
    if (!cars.empty() && Game::currentGameScene == Game::Scenes::Garage) {
        // Selects the new car and shows it in the garage. If the player is elsewhere, the presentation itself takes them to the
        // garage.
        GarageTransactions::SelectCar(cars.back().id);
        onClose = [] { GarageCategories()->Press(IGarageCategories::Category::Cars); };
    }
    std::vector<Reward> boxes;
    for (const Reward& reward : inTurn) {
        if (reward.box != Reward::BoxType::none) boxes.push_back(reward);
        if (reward.box != Reward::BoxType::none || reward.road >= 0) continue;
        auto& stand = *RewardUnboxing();
        if (!std::exchange(isShown, true)) stand.OnCloseFromColled = onClose;
        stand.ShowReward(from, reward, false);
    }
    TellStored(boxes);
    return isShown;
}

void GiftTile::ShowReward(const Reward& reward, const std::string& amount) {
    const std::string picture = Rewards::PictureOf(reward);
    Pictures::Show(*_picture, picture);
    const float size = picture.find(':') == picture.npos ? _iconSize : _pictureSize;
    _picture->size = {size, size};
    const bool isCard = reward.type == Reward::Type::Card_UPG_Car; // a card has the same picture as its car
    _count->SetText(isCard ? (amount.empty() ? "<icon=id-card>" : "<icon=id-card> " + amount) : amount);
}

void GiftTile::SetState(State state) {
    _tile->style = state == State::Open ? "take" : state == State::Taken ? "Deep" : "Tile";
    if (state == State::Open && _picture->picture != "icon:diamond") _picture->color.reset(); // colored icons are hard to see on the yellow tile
    _animator->SetBool("is_LOCKED", state == State::Closed);
    _animator->SetBool("is_ACTIVE", state == State::Open);
    _animator->SetBool("is_COLLECTED", state == State::Taken);
}

void GiftTile::Pop() {
    _animator->SetTrigger("is_TAKEN");
    Sound::PlayOnce("event:/UI/reward");
}
