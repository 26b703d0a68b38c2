#pragma once

#include "game/ai/tree/node.h"

namespace BehaviourTree {
/// How a driver of the computer decides: a graph of nodes. Each tick starts at the root. Authored trees are read from files and
/// copied for each user; the original never runs.
class AbstractBehaviourTree : public Tracked {
public:
    /// A kind of node that trees of this class know.
    struct NodeData {
        std::string path; ///< its place in a menu
        std::string nodeType;
        std::shared_ptr<AbstractNode> (*make)();

        template<class T> static NodeData Of(const char* path) {
            return {path, TypeName<T>(), []() -> std::shared_ptr<AbstractNode> { return std::make_shared<T>(); }};
        }
    };
    virtual std::vector<NodeData> GetNodeDatas() const;

    // Put together
    void AddNode(std::shared_ptr<AbstractNode> node);
    void AddEdge(EdgeData edgeData);
    const std::vector<std::shared_ptr<AbstractNode>>& Nodes() const { return _nodes; }
    const std::vector<EdgeData>& Edges() const { return _edges; }
    /// Fills an empty tree from `assets/RESOURCE.json`:
    ///     {"nodes": [["RootNode"], ["FloatValueNode", 5], ...], "edges": [[from, output, to, input], ...]}
    /// Nodes are named by their position, their fields follow the kind. What is wrong is left out, with a log line; false when it can't
    /// run.
    bool Read(const std::string& resource);
    bool Parse(const std::string& resource, const std::string& text);
    const std::string& Name() const { return _name; } ///< the file it came from

    /// A copy of its own with nothing run yet, wrapped trees included.
    std::shared_ptr<AbstractBehaviourTree> Clone() const;
    virtual std::shared_ptr<AbstractBehaviourTree> CreateInstance() const = 0;

    // Run
    void Init(std::shared_ptr<RuntimeValuesManager> runtimeValuesManager);
    /// One tick. What a node throws ends it.
    void Eveluate();
    int Tick() const { return _tick; }
    AbstractNode* RootNode() const { return _root.Get(); }
    ValuesManager& RuntimeValues() const { return *_runtimeValuesManager; }
    const std::shared_ptr<RuntimeValuesManager>& SharedRuntimeValues() const { return _runtimeValuesManager; }
    /// Whom it steers.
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

/// Runs one tree.
class BaseBehaviourTreeRunner {
public:
    explicit BaseBehaviourTreeRunner(std::shared_ptr<AbstractBehaviourTree> behaviourTree);

    void Update() { BehaviourTree->Eveluate(); }

    const std::shared_ptr<AbstractBehaviourTree> BehaviourTree;
};
}
