#pragma once

#include "game/ai/tree/node.h"

namespace BehaviourTree {
/// Makes the decisions of a computer-driven car: a graph of nodes, evaluated from the root at each tick. Trees are read from files and
/// cloned for each driver; the original never runs.
class AbstractBehaviourTree : public Tracked {
public:
    /// Describes a type of node that the tree may contain, and how to create one.
    struct NodeData {
        std::string path; ///< the node's path in an editor's menu
        std::string nodeType;
        std::shared_ptr<AbstractNode> (*make)();

        template<class T> static NodeData Of(const char* path) {
            return {path, TypeName<T>(), []() -> std::shared_ptr<AbstractNode> { return std::make_shared<T>(); }};
        }
    };
    virtual std::vector<NodeData> GetNodeDatas() const;

    // Building the tree
    void AddNode(std::shared_ptr<AbstractNode> node);
    void AddEdge(EdgeData edgeData);
    const std::vector<std::shared_ptr<AbstractNode>>& Nodes() const { return _nodes; }
    const std::vector<EdgeData>& Edges() const { return _edges; }
    /// Fills an empty tree from `assets/RESOURCE.json`:
    ///     {"nodes": [["RootNode"], ["FloatValueNode", 5], ...], "edges": [[from, output, to, input], ...]}
    /// Edges refer to nodes by their position; a node's fields follow its kind. Invalid entries are skipped, with a log line. Returns
    /// false if the tree can't run.
    bool Read(const std::string& resource);
    bool Parse(const std::string& resource, const std::string& text);
    const std::string& Name() const { return _name; } ///< the file that the tree was read from

    /// Returns an independent copy without any runtime state. Wrapped trees are copied too.
    std::shared_ptr<AbstractBehaviourTree> Clone() const;
    virtual std::shared_ptr<AbstractBehaviourTree> CreateInstance() const = 0;

    // Running the tree
    void Init(std::shared_ptr<RuntimeValuesManager> runtimeValuesManager);
    /// Runs one tick. An exception thrown by a node ends the tick.
    void Eveluate();
    int Tick() const { return _tick; }
    AbstractNode* RootNode() const { return _root.Get(); }
    ValuesManager& RuntimeValues() const { return *_runtimeValuesManager; }
    const std::shared_ptr<RuntimeValuesManager>& SharedRuntimeValues() const { return _runtimeValuesManager; }
    /// Returns the actor that the tree steers.
    virtual IActor* GetCurrentActor() const = 0;

private:
    AbstractNode* FindRoot() const;

    std::string _name;
    std::vector<std::shared_ptr<AbstractNode>> _nodes;
    std::vector<EdgeData> _edges;
    int _tick = 0;
    Ref<AbstractNode> _root;
    std::shared_ptr<RuntimeValuesManager> _runtimeValuesManager;
};

class BaseBehaviourTreeRunner {
public:
    explicit BaseBehaviourTreeRunner(std::shared_ptr<AbstractBehaviourTree> behaviourTree);

    void Update() { BehaviourTree->Eveluate(); }

    const std::shared_ptr<AbstractBehaviourTree> BehaviourTree;
};
}
