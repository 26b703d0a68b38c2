#pragma once

#include "game/ai/tree/values.h"

#include <string>
#include <vector>

namespace BehaviourTree {
class AbstractBehaviourTree;

ENUM(Direction, Input, Output)
ENUM(Capacity, Single, Multi)

/// A point where edges attach to a node. Inputs and outputs are numbered separately.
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

/// A node of a behavior tree. When activated through an edge, it acts and activates other nodes. When queried through an edge, it
/// computes a value. Its fields are set in the tree's file.
class AbstractNode : public Tracked {
public:
    virtual std::vector<PortData> Ports() const = 0;
    /// Called before the first tick of its tree.
    virtual void Init(AbstractBehaviourTree& tree);
    virtual Value GetOutputValue(int) { return {}; }
    /// Called when the node is activated.
    virtual void OnEvaluate() = 0;
    /// Returns a copy with the same fields, but without any runtime state.
    virtual std::shared_ptr<AbstractNode> Clone() const = 0;
    /// Visits the fields of the node's actual class.
    virtual void VisitAllFields(FieldVisitor& visitor) = 0;

    void Eveluate() { OnEvaluate(); }
    bool HasPort(Direction direction, int id) const;

protected:
    /// Returns the value that the first edge to that input delivers, or no value if there is no edge.
    Value GetInputValue(int portId) const;
    /// Activates the nodes connected to an output, in order and depth first.
    void EvaluateNextNodes(int outputPortId) const;
    AbstractBehaviourTree& Tree() const { return *_tree; }

    static void CopyFields(AbstractNode& from, AbstractNode& to);
    template<class = void> void VisitFields(FieldVisitor&) {} // the base has no fields

private:
    Ref<AbstractBehaviourTree> _tree;
};

/// Implements `Clone` and `VisitAllFields` for the node class `T`.
template<class T, class Base = AbstractNode> class NodeKind : public Base {
public:
    std::shared_ptr<AbstractNode> Clone() const override {
        auto copy = std::make_shared<T>();
        this->CopyFields(const_cast<NodeKind&>(*this), *copy);
        return copy;
    }
    void VisitAllFields(FieldVisitor& visitor) override { static_cast<T&>(*this).VisitFields(visitor); }
};

/// Connects an output of one node to an input of another.
struct EdgeData {
    std::shared_ptr<AbstractNode> from;
    int fromNodeOutputPortId = 0;
    std::shared_ptr<AbstractNode> to;
    int toNodeInputPortId = 0;
};
}
