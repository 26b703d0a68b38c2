#include "game/data/progress/library.h"

#include "engine/core/log.h"
#include "game/data/config/levels.h"
#include "game/foundation/converter.h"

using Library = Progress::LibraryProgress;

Library::Items* Library::ItemsOf(Kind type) {
    switch (type) {
    case Kind::Gadget: return &itemsGadjets;
    case Kind::Ram: return &itemsRams;
    case Kind::Turret: return &itemsTurrets;
    case Kind::Drone: return &itemsDrons;
    case Kind::Bomb: return &itemsBombs;
    case Kind::Enemy: return &itemsEnemy;
    case Kind::None: break;
    }
    return nullptr;
}
Library::Items* Library::ItemsOf(AbstractEquipment::EquipmentType type) {
    return type == AbstractEquipment::EquipmentType::None ? nullptr : ItemsOf(Converter::ConvertEquipmentTypeToLibraryVisualizeType(type));
}

void Library::AddEnemy(int idEnemy) {
    if (const auto item = FinditemForId(itemsEnemy, idEnemy)) ++item->countKillsOrHaveItem;
}
void Library::AddEquipment(const Equipments::EquipmentData& data) {
    const Items* items = ItemsOf(data.type);
    if (const auto item = items ? FinditemForId(*items, data.configElemID) : nullptr) ++item->countKillsOrHaveItem;
}
std::shared_ptr<Progress::ItemProgress> Library::GetItemFromTypeAndId(Kind type, int id) {
    if (const Items* items = ItemsOf(type)) return FinditemForId(*items, id);
    Log::Error("Item NULL");
    return nullptr;
}

bool Library::IsHaveNottakenElement() {
    return std::ranges::any_of(std::array{Kind::Enemy, Kind::Bomb, Kind::Drone, Kind::Turret, Kind::Ram, Kind::Gadget},
                               [this](Kind type) { return CheckList(*ItemsOf(type), type); });
}
bool Library::CheckList(const Items& items, Kind type) const {
    return std::ranges::any_of(items, [&](const auto& item) {
        const auto* rule = item->isRewardTaked ? nullptr : ConfigLibrary::Instance().GetItemFromTypeAndId(type, item->id);
        return rule && item->isUnlocked(rule->countForOpen);
    });
}

namespace {
void Rebuild(Library::Items& items, const std::vector<int>& ids) {
    Library::Items rebuilt;
    for (const int id : ids) {
        auto item = Library::FinditemForId(items, id);
        if (!item) {
            item = std::make_shared<Progress::ItemProgress>();
            item->id = id;
        }
        rebuilt.push_back(std::move(item));
    }
    items = std::move(rebuilt);
}
}
void Library::CheackItemsEnemy() {
    std::vector<int> ids;
    for (const auto& enemy : EnemiesConfig::Instance().enemiesData) ids.push_back(enemy.id);
    Rebuild(itemsEnemy, ids);
}
void Library::CheackItemsEquipment(AbstractEquipment::EquipmentType type) {
    std::vector<int> ids;
    for (const auto* row : EquipmentsManager::GetAbstractEquipmentsByType(type)) ids.push_back(row->ID);
    Rebuild(*ItemsOf(type), ids);
}
void Library::CheatsAddAll() {
    for (Items* items : {&itemsEnemy, &itemsGadjets, &itemsDrons, &itemsBombs, &itemsTurrets, &itemsRams})
        for (const auto& item : *items) ++item->countKillsOrHaveItem;
}
