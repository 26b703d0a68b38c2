#include "game/data/config/block_levels.h"

#include "engine/core/text.h"
#include "game/contracts/items.h"
#include "game/data/progress/game_section.h"

#include <algorithm>
#include <stdexcept>

BlockLevels::BlockLevel* BlockLevels::GetBlockLevelByID(int id) {
    return FindRow(LevelsBlockers, [&](const BlockLevel& block) { return block.ID == id; });
}
std::optional<ResourcesType> BlockLevels::BlockLevel::ResourceToUnlock::Resource() const {
    switch (ResourceType) {
    case ResourceTypeToUnlock::Alloy: return ResourcesType::Alloy;
    case ResourceTypeToUnlock::Chems: return ResourcesType::Chem;
    case ResourceTypeToUnlock::Electronics: return ResourcesType::Electronic;
    case ResourceTypeToUnlock::Energycell: return ResourcesType::Energycell;
    case ResourceTypeToUnlock::Ruby: return ResourcesType::Ruby;
    case ResourceTypeToUnlock::Stars: break;
    }
    return std::nullopt;
}
bool BlockLevels::BlockLevel::ResourceToUnlock::IsMet() const {
    const auto resource = Resource();
    return (resource ? Progress::game().GetResourceByType(*resource) : Progress::game().AllStars()) >= Count;
}
bool BlockLevels::GetCanByuBlockById(int id) {
    const BlockLevel* block = GetBlockLevelByID(id);
    if (!block) throw std::out_of_range(Format("no road block has the id {}", id));
    return std::ranges::all_of(block->ResourceToUnlocks, &BlockLevel::ResourceToUnlock::IsMet);
}
