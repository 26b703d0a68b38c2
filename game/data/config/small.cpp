#include "game/data/config/small.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/config/leagues.h"
#include "game/data/config/levels.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"

std::vector<PreloaderConfig::SpecPreloader> PreloaderConfig::GetSpecPreloaders() const {
    const Progress::Settings& settings = Progress::settings();
    const auto isShown = [&](Preloader type) {
        switch (type) {
        case Preloader::Arena: return settings.arenaNewContentShowed;
        case Preloader::Library: return settings.libraryNewContentShowed;
        case Preloader::Cinema: return settings.cinemaNewContentShowed;
        case Preloader::Launch: return settings.launchpadNewContentShowed;
        }
        return false;
    };
    std::vector<SpecPreloader> shown;
    for (const SpecPreloader& row : SpecPreloaders)
        if (isShown(row.type)) shown.push_back({row.type, Localizator::ByKey(row.localization), row.spr, row.needCar, 10});
    return shown;
}

const std::string& TipsConfig::GetRandomTipsKey() const {
    const bool isNewPlayer = Progress::game().AllStars() == 0; // knows neither items nor boxes
    const size_t count = isNewPlayer && drivingTips > 0 ? std::min(size_t(drivingTips), TipsKeys.size()) : TipsKeys.size();
    return TipsKeys.at(size_t(Random::Range(0, int(count))));
}

const std::string& IconsResources::GetIco(Bonus type) const {
    if (const Ico* found = FindRow(Icons, [&](const Ico& row) { return row.Type == type; })) return found->Icon;
    Log::Error("!!! Error IconsResources !!!  type {}", EnumName(type));
    return Icons.at(0).Icon;
}

namespace ProxyEnumData {
std::string GetSpriteBy(const SerializedEnum& enumType, int id) {
    const auto iconOf = [](const auto* row, auto member) { return row ? row->*member : std::string(); };
    using GiftBox = GiftBoxesConfig::GiftBox;
    if (enumType.Is<GiftBox::GiftBox_Type>())
        return iconOf(GiftBoxesConfig::Instance().GetGiftBoxByType(enumType.As<GiftBox::GiftBox_Type>()), &GiftBox::Ico);
    if (enumType.Is<ResourcesType>())
        return iconOf(ResourcesConfig::Instance().GetResourceByType(enumType.As<ResourcesType>()), &ResourcesConfig::Resource::ico);
    if (enumType.Is<GameConstants::StarEnum>()) return GameConstants::Instance().GetIco(enumType.As<GameConstants::StarEnum>());
    if (enumType.Is<Keys>()) return iconOf(KeysConfig::Instance().GetByType(enumType.As<Keys>()), &KeysConfig::Key::ico);
    if (enumType.Is<AbstractEquipment::EquipmentType>())
        return iconOf(EquipmentsManager::GetAbstractEquipmentBy(enumType.As<AbstractEquipment::EquipmentType>(), id), &AbstractEquipment::Ico);
    if (enumType.Is<LevelsConfig::Cards>()) return iconOf(CarsData::Instance().GetCarData(id), &CarsData::Car::CardUpgIco);
    if (enumType.Is<PlayerIcons>()) {
        const auto& icons = UsersIconsConfig::Instance();
        switch (enumType.As<PlayerIcons>()) {
        case PlayerIcons::AvaIcon: return icons.GetAvaById(id).ico;
        case PlayerIcons::FrameIcon: return icons.GetAvaFrameById(id).ico;
        }
        throw std::invalid_argument(Format("Undefine: {}", enumType.enumValue));
    }
    throw std::invalid_argument("Undefine enum type");
}
}
