#include "game/ai/tree/nodes.h"

#include "engine/core/log.h"
#include "game/foundation/vector_helper.h"

#include <stdexcept>

namespace BehaviourTree {
namespace {
PortData In(int id, const char* name, Capacity capacity = Capacity::Single) { return {Direction::Input, capacity, id, name}; }
PortData In(int id) { return {Direction::Input, Capacity::Single, id}; }
PortData Out(int id, std::string name) { return {Direction::Output, Capacity::Multi, id, std::move(name)}; }
PortData Out(int id) { return {Direction::Output, Capacity::Multi, id}; }
PortData Activator(int id) { return In(id, "Activator", Capacity::Multi); }

[[noreturn]] void NotImplemented() { throw std::logic_error("The node can't be activated: not implemented"); }
[[noreturn]] void UndefinedPort(int portId, const char* text = "Undefined portId: ") { throw std::out_of_range(text + std::to_string(portId)); }
}

std::vector<PortData> RootNode::Ports() const { return {Out(0)}; }

std::vector<PortData> SelectorNode::Ports() const {
    std::vector<PortData> ports = {Activator(0)};
    for (int i = 0; i < std::min(outputsCount, 100); ++i) ports.push_back(Out(i, "Output #" + std::to_string(i)));
    return ports;
}
void SelectorNode::OnEvaluate() { NotImplemented(); }

bool BranchNode::GetOutput() {
    return _output.Get(Tree(), [this] { return Check(); });
}
Value BranchNode::GetOutputValue(int portId) {
    if (portId != 0 && portId != 1) UndefinedPort(portId, "Undefined portId ");
    return GetOutput() == (portId == 0);
}

std::vector<PortData> OrNode::Ports() const { return {In(0, "A"), In(1, "B"), Activator(2), Out(0, "TRUE"), Out(1, "FALSE")}; }
bool OrNode::Check() const { return ToBool(GetInputValue(0)) || ToBool(GetInputValue(1)); }

std::vector<PortData> ValueComparerNode::Ports() const { return {In(0, "A"), In(1, "B"), In(2, "Activator"), Out(0, "TRUE"), Out(1, "FALSE")}; }

bool ValueComparerNode::Check() const {
    const Value a = GetInputValue(0), b = GetInputValue(1);
    if (!HasValue(a) || !HasValue(b)) throw std::invalid_argument("Nothing to compare");
    return IsValidCompare(a, b, compareType);
}

bool ValueComparerNode::IsValidCompare(const Value& a, const Value& b, CompareType compareType) {
    if (!IsNumber(a) || !IsNumber(b)) return false;
    const float first = ToFloat(a), second = ToFloat(b);
    switch (compareType) {
    case CompareType::SmallerThan: return first < second;
    case CompareType::SmallerOrEquals: return first <= second;
    case CompareType::BiggerThan: return first > second;
    case CompareType::BiggerOrEquals: return first >= second;
    case CompareType::Equals: return first == second;
    case CompareType::NotEquals: return first != second;
    }
    throw std::out_of_range("Undefined: " + std::to_string(int(compareType)));
}

std::vector<PortData> OnceActionNode::Ports() const { return {Activator(0), Out(0)}; }
void OnceActionNode::OnEvaluate() {
    if (!std::exchange(_isDidAct, true)) EvaluateNextNodes(0);
}

std::vector<PortData> RepeateFramesToActionNode::Ports() const { return {In(0), Out(0)}; }
void RepeateFramesToActionNode::OnEvaluate() {
    if (++_count != frames) return;
    _count = 0;
    EvaluateNextNodes(0);
}

std::vector<PortData> WrapperTreeNode::Ports() const { return {Activator(0)}; }
void WrapperTreeNode::Init(AbstractBehaviourTree& tree) {
    AbstractNode::Init(tree);
    BehaviourTree->Init(tree.SharedRuntimeValues());
}
std::shared_ptr<AbstractNode> WrapperTreeNode::Clone() const {
    auto copy = std::make_shared<WrapperTreeNode>();
    copy->resource = resource;
    if (BehaviourTree) copy->BehaviourTree = BehaviourTree->Clone();
    return copy;
}

std::vector<PortData> ConfigValueNode::Ports() const { return {Out(0, "Output")}; }
void ConfigValueNode::Init(ConfigValuesManager& configValuesManager, const std::string& treeName) {
    if (valueName.empty()) Log::Error("BehaviourTree: {} valueName is empty or null", treeName);
    _valueData = configValuesManager.GetValueData(valueName);
}
void ConfigValueNode::OnEvaluate() { NotImplemented(); }
Value ConfigValueNode::GetOutputValue(int portId) { return portId == 0 ? Value(_valueData->Value) : Value(); }

std::vector<PortData> RuntimeValueNode::Ports() const { return {In(0), Activator(1), Out(0)}; }
void RuntimeValueNode::Init(AbstractBehaviourTree& tree) {
    AbstractNode::Init(tree);
    _valueData = tree.RuntimeValues().GetValueData(valueName);
}
void RuntimeValueNode::OnEvaluate() { _valueData->Value = ToFloat(GetInputValue(0)); }
Value RuntimeValueNode::GetOutputValue(int portId) {
    if (portId != 0) UndefinedPort(portId);
    return _valueData->Value;
}

std::vector<PortData> CounterNode::Ports() const { return {In(0), Out(0)}; }
void CounterNode::OnEvaluate() { NotImplemented(); }
Value CounterNode::GetOutputValue(int portId) {
    if (portId != 0) UndefinedPort(portId);
    return _output.Get(Tree(), [this] { return CalcCount(); });
}
int CounterNode::CalcCount() const {
    const Value value = GetInputValue(0);
    if (const auto* actors = std::get_if<Actors>(&value)) return int(actors->size());
    if (const auto* bonuses = std::get_if<Bonuses>(&value)) return int(bonuses->size());
    Log::Error("Input value is not IEnumerable");
    return 0;
}

std::vector<PortData> MathOperatorNode::Ports() const { return {In(0, "A"), In(1, "B"), Out(0)}; }
void MathOperatorNode::OnEvaluate() { NotImplemented(); }
Value MathOperatorNode::GetOutputValue(int portId) {
    if (portId != 0) UndefinedPort(portId);
    return _output.Get(Tree(), [this] { return Calc(); });
}
float MathOperatorNode::Calc() const {
    const float a = ToFloat(GetInputValue(0)), b = ToFloat(GetInputValue(1));
    switch (operatorType) {
    case OperatorType::Plus: return a + b;
    case OperatorType::Minus: return a - b;
    case OperatorType::Multiply: return a * b;
    case OperatorType::Divide: return a / b;
    }
    throw std::out_of_range("Undefined operatorType: " + std::to_string(int(operatorType)));
}

std::vector<PortData> CurrentActorNode::Ports() const { return {Out(0, "Actor")}; }
void CurrentActorNode::OnEvaluate() { NotImplemented(); }
Value CurrentActorNode::GetOutputValue(int portId) {
    if (portId != 0) UndefinedPort(portId, "Undefinded portId: ");
    return Tree().GetCurrentActor();
}

std::vector<PortData> ActorDataNode::Ports() const {
    return {In(0, "Input"), Out(0, "Type"), Out(1, "Current HP (%)"), Out(2, "Max HP"), Out(3, "Transform")};
}
void ActorDataNode::OnEvaluate() { NotImplemented(); }

IActor* ActorDataNode::FindInputActor() const {
    const Value value = GetInputValue(0);
    const auto* actor = std::get_if<IActor*>(&value);
    if (!actor && HasValue(value)) throw std::invalid_argument(ToText(value) + " is no actor");
    return actor ? *actor : nullptr;
}

Value ActorDataNode::GetOutputValue(int portId) {
    IActor* actor = FindInputActor();
    if (!actor && portId == 3) return {};
    if (!actor) throw std::invalid_argument("There is no actor");
    switch (portId) {
    case 0: return int(actor->CurrentActorType());
    case 1: return actor->CurrentHP() / actor->MaxHP() * 100;
    case 2: return actor->MaxHP();
    case 3: return actor;
    default: UndefinedPort(portId, "Undefinded portId: ");
    }
}

std::vector<PortData> TriggerCheckerNode::Ports() const {
    return {In(0, "Entities"), In(1, "Angel Min"), In(2, "Angel Max"), In(3, "Distance"), Out(0, "Entities")};
}
void TriggerCheckerNode::OnEvaluate() { NotImplemented(); }

Value TriggerCheckerNode::GetOutputValue(int portId) {
    const float minAngle = ToFloat(GetInputValue(1)), maxAngle = ToFloat(GetInputValue(2)), distance = ToFloat(GetInputValue(3));
    if (portId != 0) UndefinedPort(portId);
    const IActor* self = Tree().GetCurrentActor();
    if (!self) throw std::invalid_argument("The tree steers nobody");
    const auto isOutside = [&](const auto* entity) {
        if (entity->GetGameObjectInstanceID() == self->GetGameObjectInstanceID()) return true;
        const float angle = VectorHelper::GetAngleByAxisXZ(*self, entity->Position());
        return angle < minAngle || angle > maxAngle || (entity->Position() - self->Position()).SqrLength() >= distance * distance;
    };
    Value entities = GetInputValue(0);
    if (auto* actors = std::get_if<Actors>(&entities)) std::erase_if(*actors, isOutside);
    else if (auto* bonuses = std::get_if<Bonuses>(&entities)) std::erase_if(*bonuses, isOutside);
    else throw std::invalid_argument("Input value is not IEnumerable at portId 0");
    return entities;
}

std::vector<PortData> DebugLogNode::Ports() const { return {In(1, "Custom message", Capacity::Multi), Activator(0)}; }
void DebugLogNode::OnEvaluate() {
    const Value custom = GetInputValue(1);
    Log::Info("Node => {}", HasValue(custom) ? ToText(custom) : message);
}

std::vector<PortData> DebugLogErrorNode::Ports() const { return {Activator(0)}; }
void DebugLogErrorNode::OnEvaluate() { Log::Error("Node => {}", message); }
}
