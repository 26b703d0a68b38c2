#include "game/ai/car_behaviour_tree.h"

#include "engine/core/log.h"
#include "game/ai/drives.h"
#include "game/contracts/fight.h"
#include "game/data/config/ai.h"
#include "game/data/config/config.h"
#include "game/foundation/entities_enurable_handler.h"

#include <map>
#include <stdexcept>

namespace {
using namespace BehaviourTree;
using BonusType = Contracts::CollectibleObject::Types;

[[noreturn]] void UndefinedPort(int portId) { throw std::out_of_range("Undefined portId: " + std::to_string(portId)); }
[[noreturn]] void NotImplemented() { throw std::logic_error("The node can't be activated: not implemented"); }
PortData Output(int id, std::string name) { return {Direction::Output, Capacity::Multi, id, std::move(name)}; }

template<class T> T& Steered(const AbstractBehaviourTree& tree) {
    if (auto* car = dynamic_cast<T*>(tree.GetCurrentActor())) return *car;
    throw std::invalid_argument("The steered actor is no " + TypeName<T>());
}

class ActorTypeNode : public AbstractValueNode<ActorType, ActorTypeNode> {
public:
    void OnEvaluate() override { NotImplemented(); }
};

class CarPlayerDataNode : public NodeKind<CarPlayerDataNode, ActorDataNode> {
public:
    std::vector<PortData> Ports() const override {
        auto ports = ActorDataNode::Ports();
        ports.push_back(Output(100, "Current Turbo (%)"));
        ports.push_back(Output(101, "Max Turbo"));
        ports.push_back(Output(102, "Current Bomb"));
        return ports;
    }
    Value GetOutputValue(int portId) override {
        const auto* player = dynamic_cast<ICarPlayer*>(FindInputActor());
        if (!player) throw std::invalid_argument("The actor is no player's car");
        switch (portId) {
        case 100: return player->CurrentTurbo();
        case 101: return player->MaxTurbo();
        case 102: return float(player->CurrentBombCount());
        default: return ActorDataNode::GetOutputValue(portId);
        }
    }
};

class ActorsGetterNode : public NodeKind<ActorsGetterNode> {
public:
    std::vector<PortData> Ports() const override { return {Output(0, "Actors")}; }
    void OnEvaluate() override {}
    Value GetOutputValue(int portId) override {
        if (portId != 0) UndefinedPort(portId);
        return Fight::GetActors();
    }
};

class BonusesGetterNode : public NodeKind<BonusesGetterNode> {
public:
    std::vector<PortData> Ports() const override { return {Output(0, "Bonuses")}; }
    void OnEvaluate() override {}
    Value GetOutputValue(int portId) override {
        if (portId != 0) UndefinedPort(portId);
        return Fight::GetBonuses();
    }
};

/// Passes on only the actors or bonuses whose type is listed.
template<class Kind, class List> class FilterNode : public NodeKind<Kind> {
public:
    std::vector<PortData> Ports() const override { return {{Direction::Input, Capacity::Single, 0}, {Direction::Output, Capacity::Multi, 0}}; }
    void OnEvaluate() override { NotImplemented(); }
    Value GetOutputValue(int portId) override {
        if (portId != 0) UndefinedPort(portId);
        Value input = this->GetInputValue(0);
        auto* list = std::get_if<List>(&input);
        if (!list) return List();
        std::erase_if(*list, [this](const auto* each) { return !static_cast<const Kind&>(*this).IsMeant(*each); });
        return input;
    }
};

class ActorsFilterByTypeNode : public FilterNode<ActorsFilterByTypeNode, Actors> {
public:
    bool IsMeant(const IActor& actor) const { return std::ranges::find(actorTypes, actor.CurrentActorType()) != actorTypes.end(); }
    std::vector<ActorType> actorTypes;
    FIELDS_OF(AbstractNode, actorTypes)
};

class BonusesFilterByTypeNode : public FilterNode<BonusesFilterByTypeNode, Bonuses> {
public:
    bool IsMeant(const IBonus& bonus) const { return std::ranges::find(types, bonus.CurrentBonusType()) != types.end(); }
    std::vector<BonusType> types;
    FIELDS_OF(AbstractNode, types)
};

template<class Kind> class ActionNode : public NodeKind<Kind> {
public:
    std::vector<PortData> Ports() const override { return {{Direction::Input, Capacity::Multi, 0, "Activator"}}; }
};

class ActionUseTurboNode : public ActionNode<ActionUseTurboNode> {
public:
    void OnEvaluate() override { Steered<ICarPlayer>(Tree()).TryUseTurbo(); }
};

class ActionUseBombNode : public ActionNode<ActionUseBombNode> {
public:
    void OnEvaluate() override { Steered<ICarPlayer>(Tree()).TryUseBomb(); }
};

/// Switches the steered car to a drive of class `TDrive`. If the car already has one, that drive keeps running, with its target and
/// counters.
template<class TDrive, class... Arguments> void SwitchDrive(const AbstractBehaviourTree& tree, const Arguments&... arguments) {
    auto& car = Steered<ICar>(tree);
    if (car.DriveType() == typeid(TDrive)) return;
    auto drive = std::make_shared<TDrive>(arguments...);
    car.SetDriveController(drive);
    drive->Run();
}

class ActionDriveFollowNode : public ActionNode<ActionDriveFollowNode> {
public:
    void OnEvaluate() override { SwitchDrive<DriveFollowTargetAI>(Tree(), actorTypes); }
    std::vector<ActorType> actorTypes;
    FIELDS_OF(AbstractNode, actorTypes)
};

class ActionDriveEscapeNode : public ActionNode<ActionDriveEscapeNode> {
public:
    void OnEvaluate() override { SwitchDrive<DriveEscapingAI>(Tree(), 15.0f); }
};

class ActionDriveToNearestBonusNode : public ActionNode<ActionDriveToNearestBonusNode> {
public:
    void OnEvaluate() override { SwitchDrive<DriveNearestBonusAI>(Tree(), bonusTypes); }
    std::vector<BonusType> bonusTypes;
    FIELDS_OF(AbstractNode, bonusTypes)
};
}

std::vector<AbstractBehaviourTree::NodeData> CarBehaviourTree::GetNodeDatas() const {
    std::vector<NodeData> kinds = AbstractBehaviourTree::GetNodeDatas();
    for (NodeData kind :
         {NodeData::Of<ActorTypeNode>("Actors/ActorsTypes"), NodeData::Of<CarPlayerDataNode>("Actors/CarPlayerData"),
          NodeData::Of<ActorsGetterNode>("Actors/ActorsGetter"), NodeData::Of<ActorsFilterByTypeNode>("Actors/ActorsFilterByType"),
          NodeData::Of<BonusesGetterNode>("Bonuses/BonusesGetterNode"), NodeData::Of<BonusesFilterByTypeNode>("Bonuses/BonusesFilterByType"),
          NodeData::Of<ActionUseTurboNode>("Actions/UseTurbo"), NodeData::Of<ActionUseBombNode>("Actions/UseBomb"),
          NodeData::Of<ActionDriveFollowNode>("Actions/DriveFollow"), NodeData::Of<ActionDriveEscapeNode>("Actions/DriveEscape"),
          NodeData::Of<ActionDriveToNearestBonusNode>("Actions/DriveToNearestBonus")})
        kinds.push_back(std::move(kind));
    return kinds;
}

std::unique_ptr<BehaviourTree::BaseBehaviourTreeRunner> CarBehaviourTree::MakeRunner(int profile, Model model) {
    AIConfig::Data data;
    if (!AIConfig::Instance().TryGetById(profile, data)) Log::Error("There is no driver {}", profile);
    const auto authored = data.id ? Find(data.coreBT) : nullptr;
    if (!authored) return nullptr;
    model.configValuesManager = BehaviourTree::ConfigValuesManager::Find(data.configValuesManager);
    const auto tree = std::static_pointer_cast<CarBehaviourTree>(authored->Clone());
    tree->SetModel(model);
    return std::make_unique<BehaviourTree::BaseBehaviourTreeRunner>(tree);
}

void CarBehaviourTree::SetModel(const Model& model) {
    BaseBehaviourTree::SetModel(model);
    for (const auto& node : Nodes()) {
        if (auto* value = dynamic_cast<ConfigValueNode*>(node.get())) value->Init(*model.configValuesManager, Name());
    }
}

std::shared_ptr<const CarBehaviourTree> CarBehaviourTree::Find(const std::string& resource) {
    static std::map<std::string, std::shared_ptr<const CarBehaviourTree>> known;
    Configs::AddReloader([] { known.clear(); });
    auto& tree = known[resource];
    if (tree) return tree;
    auto made = std::make_shared<CarBehaviourTree>();
    if (made->Read(resource)) tree = std::move(made);
    return tree;
}
