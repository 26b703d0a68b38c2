#pragma once

#include "game/ai/tree/nodes.h"
#include "game/contracts/cars.h"

/// The data that a `CarBehaviourTree` works on.
struct CarBehaviourTreeModel : BehaviourTree::BaseBehaviourTreeModel {
    std::shared_ptr<BehaviourTree::ConfigValuesManager> configValuesManager;
};

/// Makes the decisions of a computer-driven car in the arena: whom to follow, when to flee, what to pick up, when to use turbo and
/// bombs. The drives that it chooses do the steering.
class CarBehaviourTree : public BehaviourTree::BaseBehaviourTree<CarBehaviourTreeModel> {
public:
    using Model = CarBehaviourTreeModel;

    /// Returns the tree read from `assets/RESOURCE.json`. Clone it instead of running it. If the tree can't run, logs that and returns
    /// null.
    static std::shared_ptr<const CarBehaviourTree> Find(const std::string& resource);
    /// Creates the AI of one car from a profile in `AIConfig`. Call the runner's `Update` each physics step. If there's no such
    /// profile, logs that and returns null.
    static std::unique_ptr<BehaviourTree::BaseBehaviourTreeRunner> MakeRunner(int profile, Model model);

    void SetModel(const Model& model) override;
    std::vector<NodeData> GetNodeDatas() const override;
    std::shared_ptr<AbstractBehaviourTree> CreateInstance() const override { return std::make_shared<CarBehaviourTree>(); }
};
