#pragma once

#include "game/ai/tree/values.h"

#include <string>
#include <vector>

namespace BehaviourTree {
class AbstractBehaviourTree;

ENUM(Direction, Input, Output)
ENUM(Capacity, Single, Multi)

/// Where edges may be attached to a node. Inputs and outputs are numbered apart.
struct PortData {
    PortData(Direction direction, Capacity capacity, int id) : direction(direction), capacity(capacity), id(id) {}
    PortData(Direction direction, Capacity capacity, int id, std::string customPortName)
        : direction(direction), capacity(capacity), useCustomPortName(true), customPortName(std::move(customPortName)), id(id) {}

    Direction direction;
    Capacity capacity;
    bool useCustomPortName = false;
    std::string customPortName;
    int id;
};

/// One step of thought. Being activated through an edge, it does something and activates others; being asked through an edge,
/// it works out a value. Its fields are what authors set.
class AbstractNode : public Tracked {
public:
    virtual std::vector<PortData> Ports() const = 0;
    /// Before the first tick of its tree.
    virtual void Init(AbstractBehaviourTree& tree);
    /// The value at one of its outputs, worked out now.
    virtual Value GetOutputValue(int) { return {}; }
    /// What it does when it is activated.
    virtual void OnEvaluate() = 0;
    /// The same kind with the same fields, as if it had never run.
    virtual std::shared_ptr<AbstractNode> Clone() const = 0;
    /// The fields of whatever kind it is.
    virtual void VisitAllFields(FieldVisitor& visitor) = 0;

    void Eveluate() { OnEvaluate(); }
    bool HasPort(Direction direction, int id) const;

protected:
    /// What the first edge to that input brings; no value without an edge.
    Value GetInputValue(int portId) const;
    /// Activates whoever that output leads to, one after the other, each with all that follows from it.
    void EvaluateNextNodes(int outputPortId) const;
    AbstractBehaviourTree& Tree() const { return *_tree; }

    static void CopyFields(AbstractNode& from, AbstractNode& to);
    template<class = void> void VisitFields(FieldVisitor&) {} // has none itself

private:
    Ref<AbstractBehaviourTree> _tree;
};

/// Base of each kind of node.
template<class T, class Base = AbstractNode> class NodeKind : public Base {
public:
    std::shared_ptr<AbstractNode> Clone() const override {
        auto copy = std::make_shared<T>();
        this->CopyFields(const_cast<NodeKind&>(*this), *copy);
        return copy;
    }
    void VisitAllFields(FieldVisitor& visitor) override { static_cast<T&>(*this).VisitFields(visitor); }
};

/// Leads from an output of one node to an input of another.
struct EdgeData {
    std::shared_ptr<AbstractNode> from;
    int fromNodeOutputPortId = 0;
    std::shared_ptr<AbstractNode> to;
    int toNodeInputPortId = 0;
};
}
