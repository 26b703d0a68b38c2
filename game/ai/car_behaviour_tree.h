#pragma once

#include "game/ai/tree/nodes.h"
#include "game/contracts/cars.h"

/// What such a tree works on.
struct CarBehaviourTreeModel : BehaviourTree::BaseBehaviourTreeModel {
    std::shared_ptr<BehaviourTree::ConfigValuesManager> configValuesManager;
};

/// Drives a car of the arena for the computer: it decides whom to follow, when to flee, what to pick up and when to use turbo and
/// bombs. The drives do the steering.
class CarBehaviourTree : public BehaviourTree::BaseBehaviourTree<CarBehaviourTreeModel> {
public:
    using Model = CarBehaviourTreeModel;

    /// The authored one of `assets/RESOURCE.json`, to be copied; null and a log line when there is none that works.
    static std::shared_ptr<const CarBehaviourTree> Find(const std::string& resource);
    /// The mind of one car, by a profile of `AIConfig`, to be updated each physics step. Null and a log line without that profile.
    static std::unique_ptr<BehaviourTree::BaseBehaviourTreeRunner> MakeRunner(int profile, Model model);

    void SetModel(const Model& model) override;
    std::vector<NodeData> GetNodeDatas() const override;
    std::shared_ptr<AbstractBehaviourTree> CreateInstance() const override { return std::make_shared<CarBehaviourTree>(); }
};
