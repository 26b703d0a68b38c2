#include "game/garage/library/entry.h"

#include "game/data/config/levels.h"
#include "game/data/progress/library.h"
#include "game/foundation/converter.h"

namespace {
const AbstractEquipment* Item(const LibraryEntry& entry) {
    return EquipmentsManager::GetAbstractEquipmentBy(Converter::ConvertLibraryVisualizeTypeToEquipmentType(entry.kind), entry.id);
}
std::string Of(const LibraryEntry& entry, std::string EnemiesConfig::EnemyData::*ofEnemy, std::string AbstractEquipment::*ofItem) {
    if (entry.kind == LibraryEntry::Kind::Enemy) {
        const auto* row = EnemiesConfig::Instance().GetEnemyByID(entry.id);
        return row ? row->*ofEnemy : "";
    }
    const auto* row = Item(entry);
    return row ? row->*ofItem : "";
}
}

std::vector<LibraryEntry> LibraryEntry::AllOf(Kind kind) {
    std::vector<LibraryEntry> all;
    if (kind == Kind::Enemy) {
        for (const auto& enemy : EnemiesConfig::Instance().enemiesData) all.push_back({kind, enemy.id});
        return all;
    }
    const auto type = Converter::ConvertLibraryVisualizeTypeToEquipmentType(kind);
    for (int i = 0; i < EquipmentsManager::GetCountEquipmetsByType(type); ++i)
        all.push_back({kind, EquipmentsManager::GetEquipmentsConfigByType(type).GetEquipmentByVisualizePosition(i).ID});
    return all;
}

int LibraryEntry::Count() const {
    const auto saved = Progress::libraryProgressManager().GetItemFromTypeAndId(kind, id);
    return saved ? saved->countKillsOrHaveItem : 0;
}
int LibraryEntry::CountForOpen() const {
    const auto* row = ConfigLibrary::Instance().GetItemFromTypeAndId(kind, id);
    return row ? row->countForOpen : 1;
}
bool LibraryEntry::HasReward() const {
    const auto saved = Progress::libraryProgressManager().GetItemFromTypeAndId(kind, id);
    return saved && saved->isUnlockedAndNotGetReward(CountForOpen());
}

std::string LibraryEntry::Name() const { return Of(*this, &EnemiesConfig::EnemyData::name, &AbstractEquipment::Name); }
std::string LibraryEntry::Description() const { return Of(*this, &EnemiesConfig::EnemyData::description, &AbstractEquipment::Description); }
std::string LibraryEntry::Picture() const { return Of(*this, &EnemiesConfig::EnemyData::ico, &AbstractEquipment::Ico); }
std::string LibraryEntry::Art() const { return Of(*this, &EnemiesConfig::EnemyData::pathToPrefab, &AbstractEquipment::pathOnlyArt); }
