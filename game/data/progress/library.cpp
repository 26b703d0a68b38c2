#include "game/data/progress/library.h"

#include "game/data/config/enemies.h"
#include "game/data/config/equipment.h"

using Library = Progress::LibraryProgress;

Library::Items& Library::ItemsOf(Kind type) {
    switch (type) {
    case Kind::Gadget: return itemsGadjets;
    case Kind::Ram: return itemsRams;
    case Kind::Turret: return itemsTurrets;
    case Kind::Drone: return itemsDrons;
    case Kind::Bomb: return itemsBombs;
    case ConfigLibrary::Enemies: return itemsEnemy;
    }
    throw std::out_of_range("Undefine type");
}

void Library::AddEnemy(int idEnemy) {
    if (const auto item = FinditemForId(itemsEnemy, idEnemy)) ++item->countKillsOrHaveItem;
}
void Library::AddEquipment(const Equipments::EquipmentData& data) {
    if (data.type == Kind::None) return;
    if (const auto item = FinditemForId(ItemsOf(data.type), data.configElemID)) ++item->countKillsOrHaveItem;
}
std::shared_ptr<Progress::ItemProgress> Library::GetItemFromTypeAndId(Kind type, int id) { return FinditemForId(ItemsOf(type), id); }

bool Library::IsHaveNottakenElement() {
    return std::ranges::any_of(std::array{ConfigLibrary::Enemies, Kind::Bomb, Kind::Drone, Kind::Turret, Kind::Ram, Kind::Gadget},
                               [this](Kind type) { return CheckList(ItemsOf(type), type); });
}
bool Library::CheckList(const Items& items, Kind type) const {
    return std::ranges::any_of(items, [&](const auto& item) {
        return item->isUnlockedAndNotGetReward(ConfigLibrary::Instance().GetItemFromTypeAndId(type, item->id).countForOpen);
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
void Library::CheackItemsEquipment(EquipmentType type) {
    std::vector<int> ids;
    for (const auto* row : EquipmentsManager::GetAbstractEquipmentsByType(type)) ids.push_back(row->ID);
    Rebuild(ItemsOf(type), ids);
}
void Library::CheatsAddAll() {
    for (Items* items : {&itemsEnemy, &itemsGadjets, &itemsDrons, &itemsBombs, &itemsTurrets, &itemsRams})
        for (const auto& item : *items) ++item->countKillsOrHaveItem;
}
