#pragma once

#include "game/ai/tree/tree.h"

// The kinds of nodes that every tree can use. Their ports are defined in nodes.cpp.

namespace BehaviourTree {
ENUM(CompareType, SmallerThan, SmallerOrEquals, BiggerThan, BiggerOrEquals, Equals, NotEquals)
ENUM(OperatorType, Plus, Minus, Multiply, Divide)

/// Caches a result, so that it's computed at most once per tick.
template<class T> class PerTick {
public:
    template<class Work> T Get(const AbstractBehaviourTree& tree, Work&& work) {
        if (_lastTick == tree.Tick()) return _lastOutput;
        _lastTick = tree.Tick();
        return _lastOutput = work();
    }

private:
    int _lastTick = -1;
    T _lastOutput{};
};

// Nodes that activate other nodes

class RootNode : public NodeKind<RootNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override { EvaluateNextNodes(0); }
};

/// Not implemented: files may contain it, but it throws when activated.
class SelectorNode : public NodeKind<SelectorNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    int outputsCount = 1;
    FIELDS_OF(AbstractNode, outputsCount)
};

/// Checks a condition, then activates its output TRUE or its output FALSE. Other nodes can also read each output as a boolean.
class BranchNode : public AbstractNode {
public:
    void OnEvaluate() override { EvaluateNextNodes(GetOutput() ? 0 : 1); }
    Value GetOutputValue(int portId) override;

protected:
    virtual bool Check() const = 0;

private:
    bool GetOutput();
    PerTick<bool> _output;
};

class OrNode : public NodeKind<OrNode, BranchNode> {
public:
    std::vector<PortData> Ports() const override;

protected:
    bool Check() const override;
};

class ValueComparerNode : public NodeKind<ValueComparerNode, BranchNode> {
public:
    std::vector<PortData> Ports() const override;
    /// Returns false if `a` or `b` isn't a number.
    static bool IsValidCompare(const Value& a, const Value& b, CompareType compareType);
    CompareType compareType{};
    FIELDS_OF(AbstractNode, compareType)

protected:
    bool Check() const override;
};

/// Passes on only the first activation.
class OnceActionNode : public NodeKind<OnceActionNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;

private:
    bool _isDidAct = false;
};

/// Passes on every n-th activation; n is `frames`.
class RepeateFramesToActionNode : public NodeKind<RepeateFramesToActionNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    int frames = 1;
    FIELDS_OF(AbstractNode, frames)

private:
    int _count = 0;
};

/// Runs another tree inside this one, with its own tick count but the same runtime values.
class WrapperTreeNode : public NodeKind<WrapperTreeNode> {
public:
    std::vector<PortData> Ports() const override;
    void Init(AbstractBehaviourTree& tree) override;
    void OnEvaluate() override { BehaviourTree->Eveluate(); }
    std::shared_ptr<AbstractNode> Clone() const override;
    std::shared_ptr<AbstractBehaviourTree> BehaviourTree;
    std::string resource; ///< the file of the tree
    FIELDS_OF(AbstractNode, resource)
};

// Nodes for numbers

template<class TValue, class Kind> class AbstractValueNode : public NodeKind<Kind> {
public:
    std::vector<PortData> Ports() const override { return {{Direction::Output, Capacity::Multi, 0, "Output"}}; }
    void OnEvaluate() override {}
    Value GetOutputValue(int portId) override {
        if (portId != 0) return {};
        if constexpr (std::is_enum_v<TValue>) return int(value);
        else return value;
    }
    TValue value{};
    FIELDS_OF(AbstractNode, value)
};

class FloatValueNode : public AbstractValueNode<float, FloatValueNode> {};

/// A number from the driver's profile, looked up when the tree gets its model.
class ConfigValueNode : public NodeKind<ConfigValueNode> {
public:
    using AbstractNode::Init;
    std::vector<PortData> Ports() const override;
    void Init(ConfigValuesManager& configValuesManager, const std::string& treeName);
    void OnEvaluate() override;
    Value GetOutputValue(int portId) override;
    std::string valueName;
    FIELDS_OF(AbstractNode, valueName)

private:
    std::shared_ptr<ValueData> _valueData;
};

/// Keeps a number from tick to tick. Each activation stores the value of the node's input.
class RuntimeValueNode : public NodeKind<RuntimeValueNode> {
public:
    std::vector<PortData> Ports() const override;
    void Init(AbstractBehaviourTree& tree) override;
    void OnEvaluate() override;
    Value GetOutputValue(int portId) override;
    std::string valueName;
    FIELDS_OF(AbstractNode, valueName)

private:
    std::shared_ptr<ValueData> _valueData;
};

/// Counts the actors or bonuses of its input.
class CounterNode : public NodeKind<CounterNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    Value GetOutputValue(int portId) override;

private:
    int CalcCount() const;
    PerTick<int> _output;
};

class MathOperatorNode : public NodeKind<MathOperatorNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    Value GetOutputValue(int portId) override;
    OperatorType operatorType{};
    FIELDS_OF(AbstractNode, operatorType)

private:
    float Calc() const;
    PerTick<float> _output;
};

// Nodes for actors

class CurrentActorNode : public NodeKind<CurrentActorNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    Value GetOutputValue(int portId) override;
};

class ActorDataNode : public NodeKind<ActorDataNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    Value GetOutputValue(int portId) override;

protected:
    /// Returns null if there is no input. Throws if the input isn't an actor.
    IActor* FindInputActor() const;
};

/// Passes on the actors or bonuses within a range of angles and a distance around the steered actor. 0 degrees is ahead, left is
/// positive.
class TriggerCheckerNode : public NodeKind<TriggerCheckerNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    Value GetOutputValue(int portId) override;
};

// Nodes for debugging

class DebugLogNode : public NodeKind<DebugLogNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    std::string message;
    FIELDS_OF(AbstractNode, message)
};

class DebugLogErrorNode : public NodeKind<DebugLogErrorNode> {
public:
    std::vector<PortData> Ports() const override;
    void OnEvaluate() override;
    std::string message;
    FIELDS_OF(AbstractNode, message)
};

struct BaseBehaviourTreeModel {
    Ref<IActor> currentActor;
};

/// A tree with a model, which is the data that it works on.
template<class TModel> class BaseBehaviourTree : public AbstractBehaviourTree {
public:
    /// Call this before a runner takes the tree. Wrapped trees with the same type of model get it too.
    virtual void SetModel(const TModel& model) {
        _model = model;
        for (const auto& node : Nodes())
            if (const auto* wrapper = dynamic_cast<WrapperTreeNode*>(node.get()))
                if (auto* inner = dynamic_cast<BaseBehaviourTree*>(wrapper->BehaviourTree.get())) inner->SetModel(model);
    }
    IActor* GetCurrentActor() const override { return _model.currentActor.Get(); }

protected:
    TModel _model;
};
}
