#include "engine/base/Log.h"
#include "engine/base/Vector.h"
#include "engine/object/Class.h"
#include "engine/tree/BehaviourTree.h"
#include "engine/tree/TreeOwner.h"
#include "tests/engine/content/Fixture.h"

using namespace engine;

namespace {

struct Scout : Component { // the agent
    std::string diary;
    Vector2 place{3, 1};
    Action<> arrived; // ends the running walk
};

ENUMERATION(Side, int, Undecided, Left, Right);

struct CanGo : TreeCondition {
    Parameter<bool> yes;
    bool Check() override { return yes; }
};
struct Choose : TreeAction {
    Parameter<Vector2> place;
    Parameter<Side> side;
    void Execute() override {
        place = Agent<Scout>().place;
        Agent<Scout>().diary += "choose:" + side.Text() + " ";
        EndAction();
    }
};
struct Walk : TreeAction {
    Parameter<Vector2> place;
    void Execute() override {
        auto& scout = Agent<Scout>();
        scout.diary += Format("walk:{0},{1} ", place.Get().x, place.Get().y);
        scout.arrived = Action<>::Of<&Walk::Arrived>(this);
    }
    void Arrived() { EndAction(); }
    void OnStop() override { Agent<Scout>().diary += "stopped "; }
    std::string Info() const override { return "Walk to " + place.Text(); }
};
struct Refuse : TreeAction {
    void Execute() override { EndAction(false); }
};
struct Break : TreeAction {
    void Execute() override { throw std::runtime_error("no legs"); }
};
CLASS(Scout, Base<Component>);
CLASS(CanGo, Base<TreeCondition>, Member<&CanGo::yes>);
CLASS(Choose, Base<TreeAction>, Member<&Choose::place>, Member<&Choose::side>);
CLASS(Walk, Base<TreeAction>, Member<&Walk::place>);
CLASS(Refuse, Base<TreeAction>);
CLASS(Break, Base<TreeAction>);

struct TreeTest : ContentTest {
    SceneObject& object = SceneObject::Make("unit");
    Scout& scout = object.Add<Scout>();
    TreeOwner& owner = object.Add<TreeOwner>();
    Action<bool> tell = [this](bool success) { scout.diary += success ? "success " : "failure "; };
    void Start(const std::string& name) {
        owner.tree = Assets::Load<BehaviourTree>(name);
        owner.StartTree(tell);
    }
    std::string Read() { return std::exchange(scout.diary, ""); }
};

TEST_F(TreeTest, WalksOnAsItsActionsEnd) {
    Write("trees/Patrol.tree", R"(<sequence>
        <optional><sequence><CanGo yes="false"/><Walk place="9 9"/></sequence></optional>
        <inverter><Refuse/></inverter>
        <Choose place="$target" side="Left"/>
        <selector>
            <Refuse/>
            <Walk place="$target"/>
            <Walk place="8 8"/>
        </selector>
        <Walk place="1 2"/>
    </sequence>)");
    Start("Patrol");
    EXPECT_EQ(Read(), ""); // nothing happens inside the call
    EXPECT_TRUE(owner.Running());
    object.SetActive(false);
    game.Step(0.1f);
    EXPECT_EQ(Read(), "choose:Left walk:3,1 ");
    EXPECT_EQ(game.Leap(5), 5); // a waiting tree needs no frame
    scout.arrived();
    EXPECT_EQ(Read(), "stopped "); // the next one begins in the next frame
    game.Step(0.1f);
    EXPECT_EQ(Read(), "walk:1,2 ");
    scout.arrived();
    game.Step(0.1f);
    EXPECT_EQ(Read(), "stopped success ");
    EXPECT_FALSE(owner.Running());
}

TEST_F(TreeTest, StoppingTellsAtOnceAndALateEndChangesNothing) {
    Write("Patrol.tree", "<sequence><Walk/><Walk/></sequence>");
    Start("Patrol");
    game.Step(0.1f);
    const Action<> late = scout.arrived;
    Read();
    owner.StopTree(true);
    EXPECT_EQ(Read(), "stopped success ");
    late();
    Start("Patrol");
    game.Step(0.1f);
    late(); // the same task of the new run goes on
    game.Step(0.1f);
    EXPECT_EQ(Read(), "walk:0,0 ");
    EXPECT_TRUE(owner.Running());
}

TEST_F(TreeTest, AnotherStartFromItsEndBeginsInTheNextFrame) {
    Write("Short.tree", "<CanGo yes='true'/>");
    int rounds = 0;
    tell = [&](bool) {
        if (++rounds < 100) owner.StartTree(tell);
    };
    Start("Short");
    for (int i = 1; i <= 3; ++i) {
        game.Step(0.1f);
        EXPECT_EQ(rounds, i);
    }
}

TEST_F(TreeTest, AnAgentThatIsDestroyedCanStillReportTheEnd) {
    struct Reporter : Component {
        void OnDestroy() override {
            auto& tree = *Owner().Get<TreeOwner>();
            if (tree.Running()) tree.StopTree(true);
        }
    };
    Write("Patrol.tree", "<Walk/>");
    object.Add<Reporter>();
    std::string diary;
    tell = [&](bool success) { diary += success ? "success" : "failure"; };
    Start("Patrol");
    game.Step(0.1f);
    DestroyNow(&object);
    EXPECT_EQ(diary, "success");
}

TEST_F(TreeTest, WhatIsWrongIsLoggedAndStillEnds) {
    Write("Odd.tree", R"(<selector>
        <Fly/>
        <Break/>
        <sequence><Choose place="$a" side="$b"/><Walk place="$b" speed="2"/></sequence>
    </selector>)");
    LogCapture log;
    Start("Odd");
    for (auto said : {"Odd.tree:2: there is no task \"Fly\"", "Odd.tree:4: $b is of another type",
                      "Odd.tree:4: Walk has no setting \"speed\""})
        EXPECT_TRUE(log.Contains(said)) << said << log.All();
    game.Step(0.1f);
    EXPECT_TRUE(log.Contains("no legs"));
    EXPECT_EQ(Read(), "choose:$b walk:0,0 ");
    Start("Missing");
    EXPECT_EQ(Read(), "stopped failure ");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "failure ");
}

} // namespace
