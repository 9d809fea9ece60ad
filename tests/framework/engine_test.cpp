// Systems, frame events and the states of the engine.

#include "framework/engine/engine.h"

#include <gtest/gtest.h>

#include "framework/engine/system_registry.h"
#include "framework/engine_world.h"
#include "framework/exceptions.h"

using namespace game;

namespace {

struct Mark : PlainComponent {};
struct Other : PlainComponent {};
class SideGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct MarkNode : Node {
  Has<Mark> Seen;
};

std::string trace;
std::string Taken() { return std::exchange(trace, {}); }

// Called by StepSystem::A for each entity it handles, so a test can change the world in the middle
// of a frame. Empty means that nothing extra happens.
std::function<void(IEntity&)> act;

class StepSystem : public EntityLookup {
 public:
  StepSystem() {
    // B is registered before A, yet the traces show A first, so the order of registration does not
    // decide the order of the handlers.
    On<&StepSystem::B>();
    On<&StepSystem::A>();
    OnLate<&StepSystem::Late>();
  }
  void A(FrameEvent& event, MarkNode& node) {
    trace += "a" + node.Entity->Name() + " ";
    if (act) act(*node.Entity);
  }
  // The Self argument refers to the entity of the node before it and adds no further calls: b
  // appears once per entity.
  void B(FrameEvent& event, MarkNode& node, Self<Optional<MarkNode>> same) { trace += "b" + node.Entity->Name() + " "; }
  void Late(FrameEvent& event, MarkNode& node) { trace += "late" + node.Entity->Name() + " "; }
};

}  // namespace

class Frames : public testing::Test {
 protected:
  EngineWorld world = EngineWorld::With<StepSystem>();
  void SetUp() override { world.Make<Mark>("1"), world.Make<Mark>("2"); }
  // Both variables outlive the fixture. The function must be cleared because the tests store
  // lambdas that capture their local variables by reference.
  void TearDown() override { act = nullptr, Taken(); }
  std::string Run() {
    // Starts the first handlers only. Late handlers need a dispatch of their own, so they do not
    // appear in the result of Run.
    world.Dispatch<FrameFirstHandler>(FrameEvent::Instance());
    return Taken();
  }
};

TEST_F(Frames, HandlersRunEntityByEntity) {
  EXPECT_EQ(Run(), "a1 b1 a2 b2 ");
  world.Dispatch<FrameLateHandler>(FrameEvent::Instance());
  EXPECT_EQ(Taken(), "late1 late2 ");
  // A frame event has no entry for this kind of handler, which is an error and not an empty
  // dispatch.
  EXPECT_THROW(world.Dispatch<ComponentAddedHandler>(FrameEvent::Instance()), KeyNotFoundError);
}

TEST(FramesFromTheStart, EntitiesCreatedBeforeTheSystemGetFrameEvents) {
  struct EarlySystem : EntityLookup {
    EarlySystem() { On<&EarlySystem::Step>(); }
    void Step(FrameEvent&, MarkNode& node) { trace += "early" + node.Entity->Name() + " "; }
  };
  Engine engine(nullptr, std::make_shared<GroupRegistry>());
  engine.RegisterSystem<EarlySystem>();
  engine.GetEngine().CreateEntity("0").AddComponentOf<Mark>();
  // This system is registered after the entity got its component, but before the start, and must
  // still receive the entity. Its handlers even run before those of EarlySystem.
  engine.RegisterSystem<StepSystem>();
  engine.Start();
  engine.Root().Dispatch<FrameFirstHandler>(FrameEvent::Instance());
  EXPECT_EQ(Taken(), "a0 b0 early0 ");
}

TEST_F(Frames, RemovedAndNewEntitiesAreSkippedInTheSameFrame) {
  IEntity* second = world->CreateEntity("3").Share().get();
  second->AddComponentOf<Mark>();
  act = [&](IEntity& entity) {
    if (entity.Name() != "1") return;
    // Entity 3 was already waiting for its turn in this frame and must be dropped from it. Entity
    // 4 is made during the same handler and gets its first step in the next frame.
    second->RemoveComponentOf<Mark>();
    world.Make<Mark>("4");
  };
  EXPECT_EQ(Run(), "a1 b1 a2 b2 ");
  act = nullptr;
  EXPECT_EQ(Run(), "a1 b1 a2 b2 a4 b4 ");
}

TEST_F(Frames, ADispatchCanRunInsideAnother) {
  act = [&](IEntity& entity) {
    act = nullptr;
    world.Make<Mark>("3");
    world.Dispatch<FrameFirstHandler>(FrameEvent::Instance());
    trace += "| ";
  };
  // The inner dispatch starts within the first a1 and covers entity 3, which was made just before
  // it. The outer dispatch then continues with b1 where it stopped and does not pick up entity 3.
  EXPECT_EQ(Run(), "a1 a1 b1 a2 b2 a3 b3 | b1 a2 b2 ");
}

TEST_F(Frames, ManyEntitiesCanBeDeleted) {
  std::vector<IEntity*> many;
  for (int i = 0; i < 500; ++i) many.push_back(&world.Make<Mark>("x"));
  for (std::size_t i = 0; i < many.size(); ++i) {
    if (i % 5 != 0) world->DeleteEntity(*many[i]);
  }
  (*world).EndFrame();
  std::string text = Run();
  // Every fifth of the 500 entities survives, which is 100, and each writes its name twice, once
  // in A and once in B.
  EXPECT_EQ(std::count(text.begin(), text.end(), 'x'), 200);
  // The 100 survivors plus the two entities from SetUp.
  EXPECT_EQ(IEngine::Select<MarkNode>().size(), 102u);
}

namespace {

struct CustomEvent : FrameEvent {};

struct TwoTargets : EntityLookup {
  TwoTargets() { On<&TwoTargets::F>(); }
  // Two plain nodes are refused here because a component event has one target entity. The same
  // pair is accepted for CustomEvent in Ordinary.
  void F(ComponentAddedEvent&, MarkNode& a, MarkNode& b) {}
};
struct NoTarget : EntityLookup {
  NoTarget() { On<&NoTarget::F>(); }
  // A list of all nodes does not tell for which entity the handler should run.
  void F(FrameEvent&, All<NodeList<MarkNode>> all) {}
};
struct JoinedFirst : EntityLookup {
  JoinedFirst() { On<&JoinedFirst::F>(); }
  // A joined node is looked up through the group of an earlier argument, so it cannot come first.
  // Self has the same restriction.
  void F(CustomEvent&, Joined<SideGroup, MarkNode> a) {}
};
struct SelfFirst : EntityLookup {
  SelfFirst() { On<&SelfFirst::F>(); }
  void F(CustomEvent&, Self<MarkNode> a) {}
};
/// Takes an event that derives from a frame event, which is treated as an ordinary event.
struct Ordinary : EntityLookup {
  Ordinary() { On<&Ordinary::F>(); }
  void F(CustomEvent&, MarkNode& a, MarkNode& b) { trace += "pair "; }
};
struct PinnedSystem : EntityLookup {
  // Pinned turns an argument that cannot be found into an exception when the event is sent.
  PinnedSystem() { On<&PinnedSystem::F>({.Pinned = true}); }
  void F(CustomEvent&, MarkNode& a, Joined<SideGroup, MarkNode> b) {}
};

}  // namespace

TEST(Systems, HandlersThatCouldNeverRunAreRefused) {
  Engine engine(nullptr, std::make_shared<GroupRegistry>());
  EXPECT_THROW(engine.RegisterSystem<TwoTargets>(), MultipleTargetArgumentsException);
  EXPECT_THROW(engine.RegisterSystem<NoTarget>(), HandlerSignatureException);
  EXPECT_THROW(engine.RegisterSystem<JoinedFirst>(), JoinedFirstArgumentException);
  EXPECT_THROW(engine.RegisterSystem<SelfFirst>(), JoinedFirstArgumentException);
  engine.RegisterSystem<Ordinary>();
  EXPECT_THROW(engine.RegisterSystem<Ordinary>(), DuplicateSystemException);
  EXPECT_THROW(engine.Root(), EngineNotRunningException);
  engine.Start();
  // A second start has no effect: the registry still holds one entity afterwards.
  engine.Start();
  EXPECT_EQ(engine.Registry().AllEntities().size(), 1u);  // the shared target
  EXPECT_THROW(engine.RegisterSystem<StepSystem>(), EngineRunningException);
  // The check for duplicates comes before the check for a running engine, so the same call fails
  // in the same way before and after the start.
  EXPECT_THROW(engine.RegisterSystem<Ordinary>(), DuplicateSystemException);
}

TEST(Systems, ExplainAMissingPinnedNode) {
  auto world = EngineWorld::With<PinnedSystem>();
  IEntity& entity = world.Make<Mark>("lonely");
  IEntity& candidate = world.Make<Mark, Other>("candidate");
  // The candidate has both the node and the group, but the target is not in that group. The
  // message must therefore name what the target lacks.
  candidate.JoinGroup<SideGroup>(candidate);
  // The second round checks that a failed search leaves nothing behind that changes the next
  // message.
  for (int i = 0; i < 2; ++i) {
    try {
      world.Send(CustomEvent(), {&entity});
      FAIL();
    } catch (const ArgumentResolutionException& error) {
      EXPECT_NE(error.Message().find("no MarkNode; " + entity.ToText() + " lacks [SideGroup]"), std::string::npos)
          << error.Message();
    }
  }
}

namespace {

struct Observer : IEngineObserver, IEventListener {
  void Begin() override { trace += "begin "; }
  void End() override { trace += "end "; }
  void OnEvent(EcsEvent& event, std::span<IEntity* const> targets) override {
    // The number of targets goes into the trace, so sent1 stands for an event with one target.
    trace += "sent" + std::to_string(targets.size()) + " ";
  }
};

}  // namespace

TEST(Engines, ListenersGetOnlyEventsOfThisProgram) {
  auto world = EngineWorld::With<Ordinary>();
  IEntity& entity = world.Make<Mark>();
  Observer observer;
  (*world).AddEventListener(observer);
  (*world).AddEventListener(observer);
  (*world).AddListener(observer);
  // The observer was added twice as a listener but is told once, and before the handler runs. The
  // second pair in the trace comes from the event passed to the root directly.
  world.Send(CustomEvent(), {&entity});
  CustomEvent received;
  (*world).Root().SendToEntity(received, entity);  // events from the server are not reported to listeners
  (*world).Root().BeginObservers();
  (*world).Root().EndObservers();
  EXPECT_EQ(Taken(), "sent1 pair pair begin end ");
}

namespace {

int installed;
void CountInstall() { ++installed; }
void WithEngine(IEngineService& engine) { trace += "function "; }
struct InstalledLast : EntityLookup {
  InstalledLast() { trace += "last "; }
};
struct InstalledFirst : EntityLookup {
  InstalledFirst() { trace += "first "; }
};
// These lines run when the program starts and only record what to install. The systems are created
// later, when Installers::Run is called with the name of the list.
INSTALL("EngineTest.List", 500, InstalledLast);
INSTALL("EngineTest.List", 500, InstalledFirst);
INSTALL("EngineTest.List", 17, WithEngine);
INSTALL("EngineTest.Other", 1, CountInstall);

}  // namespace

TEST(Installers, RunByNumberThenByName) {
  installed = 0;
  Engine engine(nullptr, std::make_shared<GroupRegistry>());
  Installers::Run("EngineTest.List", engine);
  // Number 17 comes before 500. The two entries with 500 are sorted by name, so InstalledFirst
  // runs first although it is listed after InstalledLast.
  EXPECT_EQ(Taken(), "function first last ");
  EXPECT_EQ(installed, 0);
  Installers::Run("EngineTest.Other", engine);
  // A list without entries is accepted and does nothing.
  Installers::Run("EngineTest.Nobody", engine);
  EXPECT_EQ(installed, 1);
}
