#include "game/garage/library/entry.h"

#include "game/data/config/enemies.h"
#include "game/data/config/equipment.h"
#include "game/data/progress/library.h"

namespace {
std::string Of(const LibraryEntry& entry, std::string EnemiesConfig::EnemyData::*ofEnemy, std::string AbstractEquipment::*ofItem) {
    return entry.IsEnemy() ? EnemiesConfig::Instance().GetEnemyByID(entry.id)->*ofEnemy
                           : EquipmentsManager::GetAbstractEquipmentBy(entry.kind, entry.id)->*ofItem;
}
}

std::vector<LibraryEntry> LibraryEntry::AllOf(Kind kind) {
    std::vector<LibraryEntry> all;
    if (kind == ConfigLibrary::Enemies) {
        for (const auto& enemy : EnemiesConfig::Instance().enemiesData) all.push_back({kind, enemy.id});
        return all;
    }
    for (int i = 0; i < EquipmentsManager::GetCountEquipmetsByType(kind); ++i)
        all.push_back({kind, EquipmentsManager::GetEquipmentsConfigByType(kind).GetEquipmentByVisualizePosition(i).ID});
    return all;
}

int LibraryEntry::Count() const {
    const auto saved = Progress::libraryProgressManager().GetItemFromTypeAndId(kind, id);
    return saved ? saved->countKillsOrHaveItem : 0;
}
int LibraryEntry::CountForOpen() const { return ConfigLibrary::Instance().GetItemFromTypeAndId(kind, id).countForOpen; }
bool LibraryEntry::HasReward() const {
    const auto saved = Progress::libraryProgressManager().GetItemFromTypeAndId(kind, id);
    return saved && saved->isUnlockedAndNotGetReward(CountForOpen());
}

std::string LibraryEntry::Name() const { return Of(*this, &EnemiesConfig::EnemyData::name, &AbstractEquipment::Name); }
std::string LibraryEntry::Description() const { return Of(*this, &EnemiesConfig::EnemyData::description, &AbstractEquipment::Description); }
std::string LibraryEntry::Picture() const { return Of(*this, &EnemiesConfig::EnemyData::ico, &AbstractEquipment::Ico); }
std::string LibraryEntry::Art() const { return Of(*this, &EnemiesConfig::EnemyData::pathToPrefab, &AbstractEquipment::pathOnlyArt); }
