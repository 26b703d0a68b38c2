#include "game/ai/tree/tree.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/json_document.h"
#include "game/ai/tree/nodes.h"

#include <algorithm>
#include <stdexcept>

namespace BehaviourTree {

void AbstractNode::Init(AbstractBehaviourTree& tree) { _tree = &tree; }

bool AbstractNode::HasPort(Direction direction, int id) const {
    return std::ranges::any_of(Ports(), [&](const PortData& port) { return port.direction == direction && port.id == id; });
}

Value AbstractNode::GetInputValue(int portId) const {
    for (const EdgeData& edge : _tree->Edges())
        if (edge.to.get() == this && edge.toNodeInputPortId == portId) return edge.from->GetOutputValue(edge.fromNodeOutputPortId);
    return {};
}

void AbstractNode::EvaluateNextNodes(int outputPortId) const {
    const auto& edges = _tree->Edges();
    for (size_t i = 0; i < edges.size(); ++i)
        if (edges[i].from.get() == this && edges[i].fromNodeOutputPortId == outputPortId) edges[i].to->OnEvaluate();
}

void AbstractNode::CopyFields(AbstractNode& from, AbstractNode& to) {
    struct Collector : FieldVisitor {
        std::vector<std::pair<void*, const Type*>> fields;
        void Field(const char*, void* value, const Type& type) override { fields.emplace_back(value, &type); }
    } source, target;
    from.VisitAllFields(source);
    to.VisitAllFields(target);
    for (size_t i = 0; i < source.fields.size(); ++i) source.fields[i].second->copy(target.fields[i].first, source.fields[i].first);
}

void AbstractBehaviourTree::AddNode(std::shared_ptr<AbstractNode> node) { _nodes.push_back(std::move(node)); }

void AbstractBehaviourTree::AddEdge(EdgeData edgeData) { _edges.push_back(std::move(edgeData)); }

std::shared_ptr<AbstractBehaviourTree> AbstractBehaviourTree::Clone() const {
    auto copy = CreateInstance();
    copy->_name = _name;
    for (const auto& node : _nodes) copy->AddNode(node->Clone());
    const auto copyOf = [&](const std::shared_ptr<AbstractNode>& node) {
        const auto found = std::ranges::find(_nodes, node);
        if (found == _nodes.end()) throw std::logic_error("An edge leads to a node of another tree");
        return copy->_nodes[size_t(found - _nodes.begin())];
    };
    for (const EdgeData& edge : _edges) copy->AddEdge({copyOf(edge.from), edge.fromNodeOutputPortId, copyOf(edge.to), edge.toNodeInputPortId});
    return copy;
}

AbstractNode* AbstractBehaviourTree::FindRoot() const {
    for (const auto& node : _nodes)
        if (dynamic_cast<BehaviourTree::RootNode*>(node.get())) return node.get();
    return nullptr;
}

void AbstractBehaviourTree::Init(std::shared_ptr<RuntimeValuesManager> runtimeValuesManager) {
    _runtimeValuesManager = std::move(runtimeValuesManager);
    _root = FindRoot();
    for (const auto& node : _nodes) node->Init(*this);
}

void AbstractBehaviourTree::Eveluate() {
    ++_tick;
    if (_root) _root->OnEvaluate();
}

BaseBehaviourTreeRunner::BaseBehaviourTreeRunner(std::shared_ptr<AbstractBehaviourTree> behaviourTree) : BehaviourTree(std::move(behaviourTree)) {
    BehaviourTree->Init(std::make_shared<RuntimeValuesManager>());
}

std::vector<AbstractBehaviourTree::NodeData> AbstractBehaviourTree::GetNodeDatas() const {
    return {NodeData::Of<BehaviourTree::RootNode>("Root"),
            NodeData::Of<RuntimeValueNode>("Values/RuntimeValue"),
            NodeData::Of<ConfigValueNode>("Values/ConfigValue"),
            NodeData::Of<FloatValueNode>("Values/Float"),
            NodeData::Of<ValueComparerNode>("Values/Comparer"),
            NodeData::Of<OrNode>("Values/OR"),
            NodeData::Of<MathOperatorNode>("Values/MathOperator"),
            NodeData::Of<CounterNode>("Values/Counter"),
            NodeData::Of<CurrentActorNode>("Actors/CurrentActor"),
            NodeData::Of<ActorDataNode>("Actors/ActorData"),
            NodeData::Of<TriggerCheckerNode>("Actors/TriggerChecker"),
            NodeData::Of<WrapperTreeNode>("WrapperTree"),
            NodeData::Of<SelectorNode>("Selector"),
            NodeData::Of<OnceActionNode>("Actions/OnceAction"),
            NodeData::Of<RepeateFramesToActionNode>("Actions/RepeateFramesToAction"),
            NodeData::Of<DebugLogNode>("Actions/Debug/Log"),
            NodeData::Of<DebugLogErrorNode>("Actions/Debug/LogError")};
}

// Reading trees from files

namespace {
/// Reads a node from an array: its kind, followed by the values of its fields.
std::shared_ptr<AbstractNode> ReadNode(const JsonDocument& json, const std::vector<AbstractBehaviourTree::NodeData>& kinds, std::string& mistake) {
    if (!json.is_array() || json.empty() || !json[0].is_string()) {
        mistake = "is no list that begins with a kind of node";
        return nullptr;
    }
    const auto& name = json[0].get_ref<const std::string&>();
    const auto kind = std::ranges::find(kinds, name, &AbstractBehaviourTree::NodeData::nodeType);
    if (kind == kinds.end()) {
        mistake = "there is no node " + name;
        return nullptr;
    }
    struct Filler : FieldVisitor {
        const JsonDocument& json;
        std::string& mistake;
        size_t next = 1;
        Filler(const JsonDocument& json, std::string& mistake) : json(json), mistake(mistake) {}
        void Field(const char* field, void* value, const Type& type) override {
            if (next >= json.size()) return;
            for (const std::string& wrong : Json::Read(json[next++], value, type)) mistake = std::string(field) + " " + wrong;
        }
    } filler(json, mistake);
    auto node = kind->make();
    node->VisitAllFields(filler);
    if (filler.next < json.size()) mistake = name + " has fewer fields";
    return mistake.empty() ? node : nullptr;
}
}

bool AbstractBehaviourTree::Read(const std::string& resource) {
    const auto text = Files::Read(Files::Assets() / (resource + ".json"));
    if (!text) Log::Error("{}.json: can't be read", resource);
    return text && Parse(resource, *text);
}

bool AbstractBehaviourTree::Parse(const std::string& resource, const std::string& text) {
    const auto fail = [&](const std::string& what) {
        Log::Error("{}.json: {}", resource, what);
        return false;
    };
    std::vector<std::shared_ptr<AbstractNode>> read; // nodes by their position in the file; null if invalid
    std::string reason;
    const JsonDocument json = Json::Parse(text, &reason);
    if (json.is_discarded() || !json.is_object() || !json.contains("nodes") || !json.contains("edges")) return fail("is no tree. " + reason);

    _name = resource;
    const auto kinds = GetNodeDatas();
    for (const auto& each : json["nodes"]) {
        std::string mistake;
        auto node = ReadNode(each, kinds, mistake);
        if (auto* wrapper = dynamic_cast<WrapperTreeNode*>(node.get())) {
            wrapper->BehaviourTree = CreateInstance();
            if (wrapper->resource == resource || !wrapper->BehaviourTree->Read(wrapper->resource)) {
                mistake = "wraps a tree that doesn't work";
                node = nullptr;
            }
        }
        if (!node) fail(Format("node {}: {}", read.size(), mistake));
        read.push_back(node);
        if (node) AddNode(std::move(node));
    }
    for (const auto& each : json["edges"]) {
        std::vector<int> numbers;
        const auto exists = [&](int index) { return index >= 0 && size_t(index) < read.size(); };
        if (!Json::Read(each, &numbers, TypeOf<std::vector<int>>()).empty() || numbers.size() != 4 || !exists(numbers[0]) || !exists(numbers[2])) {
            fail(each.dump() + " is no edge");
            continue;
        }
        EdgeData edge{read[size_t(numbers[0])], numbers[1], read[size_t(numbers[2])], numbers[3]};
        if (!edge.from || !edge.to) continue; // the invalid node has been logged
        if (edge.from->HasPort(Direction::Output, numbers[1]) && edge.to->HasPort(Direction::Input, numbers[3])) AddEdge(std::move(edge));
        else fail(each.dump() + " leads nowhere");
    }
    return FindRoot() || fail("has no root, so it would never begin");
}
}
