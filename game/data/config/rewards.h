#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/progress/game_section.h"

#include <memory>

/// Something that a gift box can contain.
struct AbstractReward {
    using Type = Contracts::AbstractReward::Type;
    using Weight = Progress::Game::WeightedProbability::TypeWeight;

    virtual ~AbstractReward() = default;
    virtual std::shared_ptr<AbstractReward> Clone() const = 0;
    /// Draws the amount, stores it and returns it.
    virtual int GetRandomRewardCountWithKoef() = 0;
    /// The higher this weight, the more likely the reward is drawn.
    virtual float CurPercentWeight() const;
    int RewardCountWithKoef() const { return _value; }
    Weight TypeWeight() const { return WeightOf(type); }
    static Weight WeightOf(Type type);

    int ValueID = 0; ///< id of the car or item
    int MinCount = 1, MaxCount = 2;
    bool IsAnyWay = false; ///< always in the box
    bool isRandom = true;  ///< equipment only: the item is chosen to balance the player's equipment
    Type type{};
    int _value = 1;
    FIELDS(ValueID, MinCount, MaxCount, IsAnyWay, isRandom, type)
};
using RewardList = std::vector<std::shared_ptr<AbstractReward>>;
