#include "engine/core/log.h"
#include "game/ai/tree/nodes.h"
#include "tests/game/ai/figure.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

using namespace BehaviourTree;

namespace {
class PlainTree : public BaseBehaviourTree<BaseBehaviourTreeModel> {
public:
    std::shared_ptr<AbstractBehaviourTree> CreateInstance() const override { return std::make_shared<PlainTree>(); }

    template<class T> std::shared_ptr<T> Add() {
        auto node = std::make_shared<T>();
        AddNode(node);
        return node;
    }
    std::shared_ptr<FloatValueNode> Number(float value) {
        auto node = Add<FloatValueNode>();
        node->value = value;
        return node;
    }
    void Join(std::shared_ptr<AbstractNode> from, int output, std::shared_ptr<AbstractNode> to, int input) {
        AddEdge({std::move(from), output, std::move(to), input});
    }
};

std::string diary;

/// Records each activation and each request for its output.
class Witness : public NodeKind<Witness> {
public:
    std::vector<PortData> Ports() const override { return {{Direction::Input, Capacity::Multi, 0}, {Direction::Output, Capacity::Multi, 0}}; }
    void OnEvaluate() override {
        diary += name;
        EvaluateNextNodes(0);
    }
    Value GetOutputValue(int) override {
        diary += "?" + name;
        return answer;
    }
    std::string name;
    Value answer;
    FIELDS_OF(AbstractNode, name)
};

std::shared_ptr<Witness> Watch(PlainTree& tree, std::string name, Value answer = {}) {
    auto witness = tree.Add<Witness>();
    witness->name = std::move(name);
    witness->answer = std::move(answer);
    return witness;
}

struct BehaviourTreeTest : testing::Test {
    BehaviourTreeTest() { diary.clear(); }
    std::shared_ptr<PlainTree> tree = std::make_shared<PlainTree>();
    std::shared_ptr<RootNode> root = tree->Add<RootNode>();

    std::string Ticks(int count) {
        BaseBehaviourTreeRunner runner(tree);
        diary.clear();
        for (int i = 0; i < count; ++i) runner.Update();
        return diary;
    }
};
}

TEST_F(BehaviourTreeTest, NodesAreActivatedDepthFirst) {
    const auto a = Watch(*tree, "a"), b = Watch(*tree, "b"), c = Watch(*tree, "c");
    tree->Join(root, 0, b, 0);
    tree->Join(b, 0, c, 0);
    tree->Join(root, 0, a, 0);
    EXPECT_EQ(Ticks(2), "bcabca");
    EXPECT_EQ(tree->Tick(), 2);
}

TEST_F(BehaviourTreeTest, ComparesNumbersOnly) {
    const struct {
        Value a, b;
        CompareType type;
        bool result;
    } cases[] = {
        {2.5f, 2.5f, CompareType::Equals, true},  {2.5f, 2.5f, CompareType::SmallerThan, false}, {2.5f, 2.5f, CompareType::SmallerOrEquals, true},
        {3, 2.5f, CompareType::BiggerThan, true}, {3, 3, CompareType::BiggerOrEquals, true},     {3, 4, CompareType::NotEquals, true},
        {true, 1, CompareType::Equals, false},    {Actors(), 0, CompareType::NotEquals, false},
    };
    for (const auto& each : cases)
        EXPECT_EQ(ValueComparerNode::IsValidCompare(each.a, each.b, each.type), each.result) << ToText(each.a) << " " << ToText(each.b);
    EXPECT_THROW(ValueComparerNode::IsValidCompare(1, 2, CompareType(9)), std::out_of_range);
}

TEST_F(BehaviourTreeTest, InputsAreReadOncePerTickAndOnlyIfNeeded) {
    const auto yes = Watch(*tree, "yes", true), never = Watch(*tree, "never", true), two = Watch(*tree, "2", 2.0f);
    const auto either = tree->Add<OrNode>();
    tree->Join(yes, 0, either, 0);
    tree->Join(never, 0, either, 1);
    const auto sum = tree->Add<MathOperatorNode>();
    tree->Join(two, 0, sum, 0);
    tree->Join(two, 0, sum, 1);
    const auto comparer = tree->Add<ValueComparerNode>();
    comparer->compareType = CompareType::Equals;
    tree->Join(sum, 0, comparer, 0);
    tree->Join(tree->Number(4), 0, comparer, 1);
    const auto good = Watch(*tree, "good"), bad = Watch(*tree, "bad");
    for (int i = 0; i < 2; ++i) {
        tree->Join(root, 0, either, 2);
        tree->Join(root, 0, comparer, 2);
    }
    tree->Join(either, 1, bad, 0);
    tree->Join(comparer, 0, good, 0);
    EXPECT_EQ(Ticks(1), "?yes?2?2goodgood");
}

TEST_F(BehaviourTreeTest, GatesCountActivationsSeparatelyInEachCopy) {
    const auto once = tree->Add<OnceActionNode>();
    const auto third = tree->Add<RepeateFramesToActionNode>();
    third->frames = 3;
    tree->Join(root, 0, once, 0);
    tree->Join(root, 0, third, 0);
    tree->Join(once, 0, Watch(*tree, "once "), 0);
    tree->Join(third, 0, Watch(*tree, "third "), 0);
    EXPECT_EQ(Ticks(7), "once third third ");

    const auto copy = tree->Clone();
    ASSERT_EQ(copy->Nodes().size(), tree->Nodes().size());
    for (size_t i = 0; i < copy->Nodes().size(); ++i) EXPECT_NE(copy->Nodes()[i], tree->Nodes()[i]);
    EXPECT_EQ(copy->Tick(), 0);
    BaseBehaviourTreeRunner runner(copy);
    diary.clear();
    for (int i = 0; i < 3; ++i) runner.Update();
    EXPECT_EQ(diary, "once third ");
}

TEST_F(BehaviourTreeTest, NestedTreesShareRuntimeValues) {
    const auto inner = std::make_shared<PlainTree>();
    const auto innerRoot = inner->Add<RootNode>();
    const auto plusOne = inner->Add<MathOperatorNode>();
    const auto memory = inner->Add<RuntimeValueNode>();
    memory->valueName = "rounds";
    inner->Join(memory, 0, plusOne, 0);
    inner->Join(inner->Number(1), 0, plusOne, 1);
    inner->Join(plusOne, 0, memory, 0);
    inner->Join(innerRoot, 0, memory, 1);

    const auto wrapper = tree->Add<WrapperTreeNode>();
    wrapper->BehaviourTree = inner;
    tree->Join(root, 0, wrapper, 0);
    const auto copy = tree->Clone(); // the copy has its own inner tree
    Ticks(3);
    EXPECT_EQ(tree->RuntimeValues().GetValueData("rounds")->Value, 3);
    EXPECT_EQ(tree->RuntimeValues().GetValueData("Rounds")->Value, 0);
    BaseBehaviourTreeRunner runner(copy);
    runner.Update();
    EXPECT_EQ(copy->RuntimeValues().GetValueData("rounds")->Value, 1);
    EXPECT_EQ(inner->Tick(), 3);
}

TEST_F(BehaviourTreeTest, CountsActorsInASector) {
    Figure self(1, {}), ahead(2, {1, 0, 5}), left(3, {-5, 0, 4.9f}), far(4, {0, 0, 10}), behind(5, {0, 0, -2});
    self.hp = 25;
    tree->SetModel({&self});
    const auto everybody = Watch(*tree, "", Actors{&self, &ahead, &left, &far, &behind});
    const auto wedge = tree->Add<TriggerCheckerNode>();
    const auto count = tree->Add<CounterNode>();
    tree->Join(everybody, 0, wedge, 0);
    tree->Join(tree->Number(-45), 0, wedge, 1);
    tree->Join(tree->Number(45), 0, wedge, 2);
    tree->Join(tree->Number(10), 0, wedge, 3);
    tree->Join(wedge, 0, count, 0);
    Ticks(1);
    EXPECT_EQ(std::get<int>(count->GetOutputValue(0)), 1);

    const auto data = tree->Add<ActorDataNode>();
    Ticks(1);
    EXPECT_FALSE(HasValue(data->GetOutputValue(3))) << "there is no actor to pass on";
    EXPECT_THROW(data->GetOutputValue(2), std::invalid_argument);
    const auto current = tree->Add<CurrentActorNode>();
    tree->Join(current, 0, data, 0);
    Ticks(1);
    EXPECT_EQ(ToFloat(data->GetOutputValue(1)), 25);
    EXPECT_EQ(ToFloat(data->GetOutputValue(0)), float(ActorType::Enemy));
    EXPECT_THROW(data->GetOutputValue(7), std::out_of_range);
}

TEST_F(BehaviourTreeTest, AMissingRootIsReportedWithItsFile) {
    Play play;
    play.ExpectError("ai/lost.json: has no root");
    EXPECT_FALSE(PlainTree().Parse("ai/lost", R"({"nodes": [["FloatValueNode", 5]], "edges": []})"));
    EXPECT_TRUE(PlainTree().Parse("ai/found", R"({"nodes": [["RootNode"]], "edges": []})"));
}

TEST_F(BehaviourTreeTest, AnExceptionInANodeEndsTheTick) {
    tree->Join(root, 0, tree->Add<SelectorNode>(), 0);
    tree->Join(root, 0, Watch(*tree, "after"), 0);
    BaseBehaviourTreeRunner runner(tree);
    EXPECT_THROW(runner.Update(), std::logic_error);
    EXPECT_EQ(diary, "");
    EXPECT_EQ(tree->Tick(), 1);
}
