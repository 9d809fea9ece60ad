// Tests which handlers an event reaches, with which nodes, and in which order.

#include <gtest/gtest.h>

#include "framework/engine/system_target.h"
#include "framework/engine_world.h"
#include "framework/exceptions.h"

using namespace game;

namespace {

struct Tank : PlainComponent {};
struct Wheel : PlainComponent {
  int Turns = 0;
};
struct Broken : PlainComponent {};
class SideGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

struct TankNode : Node {
  Has<Tank> Body;
};
struct WheelNode : Node {
  Has<Wheel> Part;
  // Adding Broken takes a wheel out of this node without removing its Wheel; the tests use that to
  // shrink lists.
  Lacks<Broken> Sound;
};

/// Handlers append to the text.
struct Trace : EcsEvent {
  std::string Text;
  void Add(std::string_view word) { Text += (Text.empty() ? "" : " ") + std::string(word); }
  void Add(std::string_view word, const Node& node) { Add(std::string(word) + ":" + node.Entity->Name()); }
};

}  // namespace

namespace {

// One event class for each handler of ParameterSystem, so a send tests a single form of
// parameters.
struct ByTarget : Trace {};
struct ByTwoTargets : Trace {};
struct ByJoin : Trace {};
struct ByList : Trace {};
struct ByOptional : Trace {};
struct ByWorld : Trace {};
struct BySelf : Trace {};
struct AmongSent : Trace {};
struct ByChain : Trace {};

class ParameterSystem : public EntityLookup {
 public:
  ParameterSystem() {
    On<&ParameterSystem::Target>();
    On<&ParameterSystem::EachTarget>();
    On<&ParameterSystem::Join>();
    On<&ParameterSystem::List>();
    On<&ParameterSystem::Maybe>();
    On<&ParameterSystem::World>();
    On<&ParameterSystem::Same>();
    On<&ParameterSystem::Sent>();
    On<&ParameterSystem::Chain>();
  }
  // Without Each, the handler accepts one matching target. None means no call, and two are an
  // error.
  void Target(ByTarget& event, TankNode& tank) { event.Add("one", tank); }
  void EachTarget(ByTwoTargets& event, Each<TankNode> tank) { event.Add("each", *tank); }
  // Called once for each pair of a tank and a wheel in the tank's group, so a tank without wheels
  // gets no call.
  void Join(ByJoin& event, Each<TankNode> tank, Each<Joined<SideGroup, WheelNode>> wheel) {
    event.Add(tank->Entity->Name(), *wheel);
  }
  // Called once for each tank, also with an empty list.
  void List(ByList& event, Each<TankNode> tank, Joined<SideGroup, NodeList<WheelNode>> wheels) {
    event.Add(tank->Entity->Name() + std::to_string(wheels.size()));
    for (WheelNode& wheel : wheels) event.Add("of", wheel);
  }
  void Maybe(ByOptional& event, Each<TankNode> tank, Joined<SideGroup, Optional<WheelNode>> wheel) {
    wheel ? event.Add(tank->Entity->Name(), *wheel) : event.Add(tank->Entity->Name() + ":none");
  }
  // Both parameters look at the whole world and ignore the targets. The optional one still refuses
  // a choice between several tanks.
  void World(ByWorld& event, All<NodeList<WheelNode>> wheels, All<Optional<TankNode>> tank) {
    event.Add(std::to_string(wheels.size()) + (tank ? " tank" : " none"));
  }
  void Same(BySelf& event, TankNode& tank, Self<Optional<WheelNode>> wheel) { event.Add(wheel ? "both" : "tank only"); }
  // The wheel has to be in the tank's group and also among the targets of the event.
  void Sent(AmongSent& event, TankNode& tank, AmongTargets<Joined<SideGroup, WheelNode>> wheel) {
    event.Add("sent", *wheel);
  }
  void Chain(ByChain& event, TankNode& tank, Self<Optional<WheelNode>> none, Joined<SideGroup, WheelNode> wheel) {
    event.Add(none ? "own" : "no own", *wheel);
  }
};

}  // namespace

class Parameters : public testing::Test {
 protected:
  EngineWorld world = EngineWorld::With<ParameterSystem>();
  IEntity &a = world.Make<Tank>("a"), &b = world.Make<Tank>("b");
  IEntity &wa = world.Make<Wheel>("wa"), &wb = world.Make<Wheel>("wb");

  // The key only identifies the group. An entity used as the key is not a member unless it is
  // listed too.
  void Join(IEntity& key, std::initializer_list<IEntity*> members) {
    for (IEntity* member : members) member->JoinGroup<SideGroup>(key);
  }
};

TEST_F(Parameters, ReceiveOneOrEachMatchingTarget) {
  EXPECT_EQ(world.Send(ByTarget(), {&wa, &a}).Text, "one:a");  // the wheel does not match TankNode
  EXPECT_EQ(world.Send(ByTarget(), {&wa}).Text, "");
  EXPECT_EQ(world.Send(ByTwoTargets(), {&b, &wa, &a}).Text, "each:b each:a");
  for (int i = 0; i < 2; ++i) {  // the second send throws, too
    EXPECT_THROW(world.Send(ByTarget(), {&a, &b}), AmbiguousNodeArgumentException);
  }
}

TEST_F(Parameters, AreJoinedWithinTheirOwnGroup) {
  Join(a, {&a, &wa});
  Join(b, {&b, &wb});
  IEntity& wb2 = world.Make<Wheel>("wb2");
  Join(b, {&wb2});
  EXPECT_EQ(world.Send(ByJoin(), {&a, &b}).Text, "a:wa b:wb b:wb2");
  EXPECT_EQ(world.Send(ByList(), {&a, &b}).Text, "a1 of:wa b2 of:wb of:wb2");
  // The broken wheel no longer matches WheelNode. The list handler is still called for a, with 0
  // wheels, while the pair handler has nothing to call for a.
  wa.AddComponentOf<Broken>();
  EXPECT_EQ(world.Send(ByList(), {&a, &b}).Text, "a0 b2 of:wb of:wb2");
  EXPECT_EQ(world.Send(ByJoin(), {&a, &b}).Text, "b:wb b:wb2");
}

TEST_F(Parameters, AMissingOptionalNodeDoesNotStopTheOtherCalls) {
  Join(a, {&a, &wa});
  // Tank b is in no group at all, which counts as a missing node and not as an error.
  EXPECT_EQ(world.Send(ByOptional(), {&a, &b}).Text, "a:wa b:none");
  EXPECT_EQ(world.Send(ByOptional(), {&b}).Text, "b:none");
}

TEST_F(Parameters, CanTakeNodesFromTheWorldTheSameEntityOrTheTargets) {
  // Tanks a and b both fit the optional TankNode, so the call is ambiguous, the second time as
  // well. Deleting b resolves it.
  for (int i = 0; i < 2; ++i) EXPECT_THROW(world.Send(ByWorld(), {&wa}), AmbiguousNodeArgumentException);
  world->DeleteEntity(b);
  EXPECT_EQ(world.Send(ByWorld(), {&wa}).Text, "2 tank");
  EXPECT_EQ(world.Send(BySelf(), {&a}).Text, "tank only");

  Join(a, {&a, &wa, &wb});
  // Both wheels are in the group of a, but only wb was sent along.
  EXPECT_EQ(world.Send(AmongSent(), {&a, &wb}).Text, "sent:wb");
  EXPECT_EQ(world.Send(AmongSent(), {&a}).Text, "");
  wb.AddComponentOf<Broken>();
  // Joined to the tank, because the optional node in between is missing.
  EXPECT_EQ(world.Send(ByChain(), {&a}).Text, "no own:wa");
  a.AddComponentOf<Wheel>();
  EXPECT_EQ(world.Send(BySelf(), {&a}).Text, "both");
}

namespace {

struct Alarm : Trace {};
struct LoudAlarm : Alarm {};

class ZuluSystem : public EntityLookup {
 public:
  ZuluSystem() {
    // Registered first, yet it runs last, because the late phase follows all the ordinary
    // handlers.
    OnLate<&ZuluSystem::Answer>();
    On<&ZuluSystem::Beep>();
    On<&ZuluSystem::Wail>();
  }
  void Answer(Alarm& event) { event.Add("answer"); }
  void Beep(Alarm& event) { event.Add("beep"); }
  void Wail(LoudAlarm& event) { event.Add("wail"); }
};
class AlphaSystem : public EntityLookup {
 public:
  AlphaSystem() { On<&AlphaSystem::Click>(), On<&AlphaSystem::Arm>(); }
  void Click(Alarm& event) { event.Add("click"); }
  void Arm(Alarm& event, Node& target, Self<Optional<TankNode>> tank) { event.Add("arm", target); }
};

}  // namespace

TEST(Order, IsByPhaseThenClassThenName) {
  auto world = EngineWorld::With<ZuluSystem, AlphaSystem>();
  IEntity& a = world.Make<>("a");
  // Within a phase the method name decides, not the system: Beep of ZuluSystem runs before Click
  // of AlphaSystem.
  EXPECT_EQ(world.Send(Alarm(), {&a}).Text, "arm:a beep click answer");
  // Wail takes the derived event class and so precedes the handlers of Alarm, although its name
  // sorts last.
  EXPECT_EQ(world.Send(LoudAlarm(), {&a}).Text, "wail arm:a beep click answer");
}

namespace {

class PatientSystem : public EntityLookup {
 public:
  // By name Await would follow directly after Arm. After moves it behind Click, but it stays in
  // the ordinary phase, ahead of Answer.
  PatientSystem() { On<&PatientSystem::Await>().After<&AlphaSystem::Click>(), On<&PatientSystem::Bang>(); }
  void Await(Alarm& event) { event.Add("await"); }
  void Bang(Alarm& event) { event.Add("bang"); }
};
class ImpatientSystem : public EntityLookup {
 public:
  // Dim is an ordinary handler and Answer a late one, so this wish cannot be met when both systems
  // are present.
  ImpatientSystem() { On<&ImpatientSystem::Dim>().After<&ZuluSystem::Answer>(); }
  void Dim(Alarm&) {}
};
class CircleSystem : public EntityLookup {
 public:
  CircleSystem() {
    On<&CircleSystem::Hen>().After<&CircleSystem::Egg>();
    On<&CircleSystem::Egg>().After<&CircleSystem::Hen>();
  }
  void Hen(Alarm&) {}
  void Egg(Alarm&) {}
};
// Count sorts before Reset by name, so "reset count" shows that After works. With N = TankNode
// both handlers start from the same node; with WheelNode they do not, and the order is refused.
template <class N>
class ArrivalSystem : public EntityLookup {
 public:
  ArrivalSystem() {
    // The text is static, so a new system has to drop what an earlier one has left.
    Text.clear();
    On<&ArrivalSystem::Count>().template After<&ArrivalSystem::Reset>();
    On<&ArrivalSystem::Reset>();
  }
  void Count(ComponentAddedEvent&, TankNode&) { Text += "count "; }
  void Reset(ComponentAddedEvent&, N&) { Text += "reset "; }
  static inline std::string Text;
};

// Starts a world with the systems and returns the message of the order error, or "none" if the
// order is accepted. Other exceptions pass through.
template <class... Systems>
std::string StartError() {
  try {
    EngineWorld::With<Systems...>();
  } catch (const HandlerOrderException& error) {
    return error.Message();
  }
  return "none";
}

}  // namespace

TEST(Order, AfterMovesAHandlerBehindTheOther) {
  auto world = EngineWorld::With<ZuluSystem, PatientSystem, AlphaSystem>();
  EXPECT_EQ(world.Send(Alarm(), {&world.Make<>("a")}).Text, "arm:a bang beep click await answer");
  auto arrivals = EngineWorld::With<ArrivalSystem<TankNode>>();
  arrivals.Make<Tank>();
  EXPECT_EQ(ArrivalSystem<TankNode>::Text, "reset count ");
}

TEST(Order, ImpossibleOrdersAreRefused) {
  using testing::HasSubstr;
  EXPECT_EQ((StartError<ImpatientSystem>()), "none");  // no error without the other system
  EXPECT_THAT((StartError<ZuluSystem, ImpatientSystem>()),
              AllOf(HasSubstr("ImpatientSystem.Dim(Alarm) has to run after"), HasSubstr("ZuluSystem.Answer(Alarm)"),
                    HasSubstr("OnLate")));
  EXPECT_THAT(StartError<CircleSystem>(), HasSubstr("wait for each other"));
  EXPECT_THAT(StartError<ArrivalSystem<WheelNode>>(), HasSubstr("same first node"));
}

TEST(Order, EverySystemHasItsOwnTarget) {
  auto world = EngineWorld::With<AlphaSystem>();
  Alarm first, second;
  world->ScheduleEventOnSelf(first);
  auto other = SystemTarget::Create();
  // A name of its own makes the two targets distinguishable in the text. Click takes no node and
  // so answers for both.
  other->SetName("other");
  world->ScheduleEvent(second, *other);
  EXPECT_EQ(first.Text, "arm:system target click");
  EXPECT_EQ(second.Text, "arm:other click");
}

namespace {

struct Ping : Trace {
  int Depth = 0;
};

// A sends a Ping with a depth one lower from inside its own call, until the depth is 0. The
// handlers note the size of their wheel list, and A does so before and after the inner send, so
// the text shows whether the inner send has disturbed the outer one.
class PingSystem : public EntityLookup {
 public:
  PingSystem() { On<&PingSystem::A>(), On<&PingSystem::B>(), OnLate<&PingSystem::C>(); }
  void A(Ping& event, TankNode& tank, Joined<SideGroup, NodeList<WheelNode>> wheels) {
    event.Add("a" + std::to_string(wheels.size()));
    if (event.Depth == 0) return;
    Ping inner;
    inner.Depth = event.Depth - 1;
    // Gets the depth of the outer event, so a test can interfere at one chosen level.
    if (BeforeInner) BeforeInner(event.Depth);
    ScheduleEventOnNode(inner, tank);
    event.Add("(" + inner.Text + ")" + std::to_string(wheels.size()));
  }
  void B(Ping& event, TankNode& tank, Joined<SideGroup, NodeList<WheelNode>> wheels) {
    event.Add("b" + std::to_string(wheels.size()));
  }
  void C(Ping& event, TankNode& tank, Joined<SideGroup, NodeList<WheelNode>> wheels) {
    event.Add("c" + std::to_string(wheels.size()));
  }
  static inline std::function<void(int depth)> BeforeInner;
};

}  // namespace

class NestedSends : public testing::Test {
 protected:
  EngineWorld world = EngineWorld::With<PingSystem>();
  IEntity &tank = world.Make<Tank>("tank"), &wheel = world.Make<Wheel>("wheel");
  void SetUp() override {
    // The tank is both the key and a member of the group; without the membership its wheels could
    // not be joined to it.
    tank.JoinGroup<SideGroup>(tank);
    wheel.JoinGroup<SideGroup>(tank);
  }
  void TearDown() override { PingSystem::BeforeInner = nullptr; }
  Ping Start(int depth) {
    Ping event;
    event.Depth = depth;
    return world.Send(event, {&tank});
  }
};

TEST_F(NestedSends, ErrorsNameTheFailingHandler) {
  PingSystem::BeforeInner = [](int depth) {
    // Thrown at depth 1, so the error passes through two running calls of A, but the message names
    // the handler only once.
    if (depth == 1) ThrowNullReference("Collider");
  };
  try {
    Start(2);
    ADD_FAILURE() << "nothing was thrown";
  } catch (const NullReferenceError& error) {
    EXPECT_EQ(error.Message(), "Collider is null or was destroyed, in PingSystem.A for " + tank.ToText());
  }
}

TEST_F(NestedSends, HaveTheirOwnEvent) {
  // Each bracket holds the complete text of one inner send, its late handler c included, before
  // the outer A goes on with its own list.
  EXPECT_EQ(Start(2).Text, "a1 (a1 (a1 b1 c1)1 b1 c1)1 b1 c1");
  EXPECT_EQ(Start(0).Text, "a1 b1 c1");
}

TEST_F(NestedSends, DoNotChangeTheCallsOfTheOuterSend) {
  IEntity* late = nullptr;
  PingSystem::BeforeInner = [&](int depth) {
    if (depth != 1) return;
    late = &world.Make<Wheel>("late");
    late->JoinGroup<SideGroup>(tank);
  };
  // The inner send finds two wheels. The outer send keeps its prepared first phase, but resolves its late phase
  // afterwards.
  EXPECT_EQ(Start(1).Text, "a1 (a2 b2 c2)1 b1 c2");
}

TEST_F(NestedSends, RemovedNodesAreLeftOutOfTheList) {
  IEntity& second = world.Make<Wheel>("second");
  second.JoinGroup<SideGroup>(tank);
  PingSystem::BeforeInner = [&](int) { wheel.AddComponentOf<Broken>(); };
  // The running A keeps its list of 2 although a wheel breaks in the meantime. B was prepared in
  // the same phase, but its list has shrunk to 1 by the time it is called. So removals reach
  // prepared calls, unlike the additions in the test above.
  EXPECT_EQ(Start(1).Text, "a2 (a1 b1 c1)2 b1 c1");
}

namespace {

struct Blast : Trace {};

// Burn lets a test change the entity in the middle of a send. Check follows by name and shows
// whether the node still counts.
class BlastSystem : public EntityLookup {
 public:
  struct EverybodyNode : Node {
    Has<Tank> Body;
    Has<Wheel> Part;
  };
  BlastSystem() { On<&BlastSystem::Burn>(), On<&BlastSystem::Check>(); }
  void Burn(Blast& event, EverybodyNode& node) {
    if (Act) Act(*node.Entity);
    ++node.Part->Turns;  // works although Act may have removed the component
    event.Add("burnt", node);
  }
  void Check(Blast& event, EverybodyNode& node) { event.Add("checked", node); }
  static inline std::function<void(IEntity&)> Act;
};

}  // namespace

class Handlers : public testing::Test {
 protected:
  EngineWorld world = EngineWorld::With<BlastSystem>();
  // Shared ownership keeps the object usable after its deletion and after EndFrame.
  std::shared_ptr<IEntity> entity = world.Make<Tank, Wheel>("x").Share();
  void TearDown() override { BlastSystem::Act = nullptr; }
};

TEST_F(Handlers, CanDeleteTheirOwnEntity) {
  BlastSystem::Act = [&](IEntity& target) { world->DeleteEntity(target); };
  // The other handlers are not called for the deleted entity.
  EXPECT_EQ(world.Send(Blast(), {entity.get()}).Text, "burnt:x");
  EXPECT_FALSE(entity->IsAlive());
  (*world).EndFrame();
  // Sending to a deleted entity is not an error; it just reaches no handler.
  EXPECT_EQ(world.Send(Blast(), {entity.get()}).Text, "");
}

TEST_F(Handlers, CanRemoveAndReplaceTheComponentTheyRead) {
  // Holds the component beyond its removal, so the count that Burn still writes can be read.
  auto old = entity->ShareComponentOf<Wheel>();
  BlastSystem::Act = [](IEntity& target) { target.RemoveComponentOf<Wheel>(); };
  // Check is missing because the entity no longer has both components when its turn comes.
  EXPECT_EQ(world.Send(Blast(), {entity.get()}).Text, "burnt:x");
  EXPECT_EQ(old->Turns, 1);

  entity->AddComponentOf<Wheel>();
  BlastSystem::Act = [](IEntity& target) {
    target.RemoveComponentOf<Wheel>();
    target.AddComponentOf<Wheel>();
  };
  // The entity matches again by the time Check is due, so that call takes place.
  EXPECT_EQ(world.Send(Blast(), {entity.get()}).Text, "burnt:x checked:x");
  EXPECT_EQ(entity->GetComponentOf<Wheel>().Turns, 1);  // the node has the new component immediately
}

TEST_F(Handlers, AnExceptionEndsTheSend) {
  BlastSystem::Act = [](IEntity&) { throw InvalidOperationError("burnt out"); };
  EXPECT_THROW(world.Send(Blast(), {entity.get()}), InvalidOperationError);
  // The same send has to work again, which shows that the exception has left no half-finished
  // calls behind.
  BlastSystem::Act = nullptr;
  EXPECT_EQ(world.Send(Blast(), {entity.get()}).Text, "burnt:x checked:x");
  EXPECT_FALSE((*world).Root().IsSending());
}

TEST(Targets, NullIsRefused) {
  auto world = EngineWorld::With<>();
  Trace event;
  // The error comes from Attach already; nothing is scheduled.
  EXPECT_THROW(EventBuilder(event).Attach(std::shared_ptr<IEntity>()), NullEventTargetException);
}

TEST(Targets, CanBeMany) {
  auto world = EngineWorld::With<ParameterSystem>();
  ByTwoTargets event;
  EventBuilder builder(event);
  for (int i = 0; i < 7; ++i) builder.Attach(world.Make<Tank>(std::to_string(i)));
  builder.Schedule();
  // One call for each target, in the order of attaching.
  EXPECT_EQ(event.Text, "each:0 each:1 each:2 each:3 each:4 each:5 each:6");
}
