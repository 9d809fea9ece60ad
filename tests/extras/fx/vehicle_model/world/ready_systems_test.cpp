/*
 * Builds small behaviours from template systems alone, set up by their arguments: the event to
 * handle, the node an entity must match, and the fields or components to change. The tests
 * register systems, call Start, create entities and send events, then look at the components.
 * Results are expected as soon as the sending call returns, except for the delayed answer, which
 * needs the scheduler. The last tests check helpers that take entity ids and a function that
 * clamps angles.
 */
#include "extras/fx/vehicle_model/world/ready_systems.h"

#include "extras/framework/single_mark.h"
#include "framework/entities/entity_checks.h"
#include "framework/framework_test.h"
#include "framework/scene/pose.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

struct Door : PlainComponent {
  bool IsOpen = false;
  float CloseAfter = 2;
};
struct Picked : PlainComponent {};
struct Label : PlainComponent {
  std::int64_t Key = 0;
  std::string Name;
};
struct Choice : PlainComponent {
  std::int64_t Key = 0;
};
struct Locked : PlainComponent {};

struct DoorNode : Node {
  // Systems get a pointer to this member and one to a field of Door, which together name the value
  // to read or change.
  Has<Door> Leaf;
};
struct PickedNode : Node {
  Has<Picked> Mark;
  Has<Label> Tag;
  std::int64_t Key() const { return Tag->Key; }
};
struct LabelNode : Node {
  Has<Label> Tag;
  std::int64_t Key() const { return Tag->Key; }
  const std::string& Name() const { return Tag->Name; }
};
struct ChoiceNode : Node {
  Has<Choice> Chosen;
  std::int64_t Key() const { return Chosen->Key; }
};
struct LockedNode : Node {
  Has<Locked> Lock;
};

struct Panel : PlainComponent {
  Ref<Component> Object;
};
struct PanelNode : Node {
  Has<Panel> Leaf;
};
struct Hinge : PlainComponent {
  Ref<Transform> Place;
};
struct HingeNode : Node {
  Has<Hinge> Hold;
};

struct Knock : EcsEvent {};
struct Question : EcsEvent {
  float After = 0;
  bool IsOpen = false;
};
struct Pick : EcsEvent {};
struct Opened : EcsEvent {};
struct Close : EcsEvent {};

// A state is a node: entering it gives the entity the node's component, and changing to another
// state takes it away.
struct ClosedState : Node {
  Has<Picked> Mark;
};

REGISTER(Picked);
REGISTER(Locked);

using ReadySystemsTest = FrameworkTest;

}  // namespace

TEST_F(ReadySystemsTest, ADoorOpensAndClosesWithReadySystemsOnly) {
  // One Knock starts a chain: the flag is set, Close is scheduled for later, and Opened is sent,
  // which in turn adds the mark. Close undoes both the flag and the mark.
  engine.RegisterSystem<FlagSystem<Knock, DoorNode, &DoorNode::Leaf, &Door::IsOpen, true>>();
  engine.RegisterSystem<FlagSystem<Close, DoorNode, &DoorNode::Leaf, &Door::IsOpen, false>>();
  engine.RegisterSystem<AnswerLaterSystem<Knock, DoorNode, Close, &DoorNode::Leaf, &Door::CloseAfter>>();
  engine.RegisterSystem<AnswerSystem<Knock, DoorNode, Opened>>();
  engine.RegisterSystem<MarkSystem<Opened, DoorNode, Picked>>();
  engine.RegisterSystem<UnmarkSystem<Close, DoorNode, Picked>>();
  Start();
  IEntity& entity = world.CreateEntity("door");
  Door& door = entity.AddComponentOf<Door>();
  world.ScheduleEventOfType<Knock>(entity);
  EXPECT_TRUE(door.IsOpen);
  EXPECT_TRUE(entity.HasComponentOf<Picked>());
  // 1.9 is still short of the door's CloseAfter of 2; the next tick reaches it.
  Injected<IEngineInternal>()->Scheduler().Tick(1.9);
  EXPECT_TRUE(door.IsOpen);
  Injected<IEngineInternal>()->Scheduler().Tick(2);
  EXPECT_FALSE(door.IsOpen);
  EXPECT_FALSE(entity.HasComponentOf<Picked>());
}

TEST_F(ReadySystemsTest, AnswersDependOnOtherNodes) {
  // Opened needs the knocked door to be the only one, and Close needs that no entity is locked.
  // The first knock meets both conditions, so the door is marked and closed. With a second door
  // and a lock neither holds, so that door stays open and unmarked.
  engine.RegisterSystem<AnswerFewSystem<Knock, DoorNode, All<NodeList<DoorNode>>, Opened>>();
  engine.RegisterSystem<AnswerWithoutSystem<Knock, DoorNode, All<Optional<LockedNode>>, Close>>();
  engine.RegisterSystem<MarkSystem<Opened, DoorNode, Picked>>();
  engine.RegisterSystem<FlagSystem<Close, DoorNode, &DoorNode::Leaf, &Door::IsOpen, false>>();
  engine.RegisterSystem<ResultSystem<Question, &Question::After, &Question::IsOpen, DoorNode, &DoorNode::Leaf,
                                     &Door::CloseAfter, &Door::IsOpen>>();
  Start();
  auto open = [&]() -> IEntity& {
    IEntity& entity = world.CreateEntity("door");
    entity.AddComponentOf<Door>().IsOpen = true;
    return entity;
  };
  auto isOpenAfterAKnockAt = [&](IEntity& entity) {
    world.ScheduleEventOfType<Knock>(entity);
    Question question;
    // The question is a named variable because the system writes the answer into it. After starts
    // at 0, so the 2 checked below must come from the door.
    world.ScheduleEvent(question, entity);
    EXPECT_EQ(question.After, 2);
    return question.IsOpen;
  };
  IEntity& first = open();
  EXPECT_FALSE(isOpenAfterAKnockAt(first));
  EXPECT_TRUE(first.HasComponentOf<Picked>()) << "the only door";
  world.CreateEntity("lock").AddComponentOf<Locked>();
  IEntity& second = open();
  EXPECT_TRUE(isOpenAfterAKnockAt(second)) << "an entity is locked";
  EXPECT_FALSE(second.HasComponentOf<Picked>()) << "one of two doors";
}

TEST_F(ReadySystemsTest, AnObjectMovesToTheTransformOfAnother) {
  Runtime runtime;
  // The hinge is found among all nodes of its kind; the panel has no link to it.
  engine.RegisterSystem<PoseSystem<Knock, PanelNode, &PanelNode::Leaf, &Panel::Object, All<HingeNode>, &HingeNode::Hold,
                                   &Hinge::Place>>();
  Start();
  auto leaf = GameObject::Create("leaf"), hinge = GameObject::Create("hinge");
  hinge->GetTransform()->SetPose({1, 2, 3}, Quaternion::Euler(0, 90, 0));
  world.CreateEntity("hinge").AddComponentOf<Hinge>().Place = hinge->GetTransform();
  IEntity& panel = world.CreateEntity("panel");
  panel.AddComponentOf<Panel>().Object = leaf->GetTransform();
  world.ScheduleEventOfType<Knock>(panel);
  EXPECT_EQ(leaf->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_EQ(leaf->GetTransform()->Rotation(), hinge->GetTransform()->Rotation());
}

TEST_F(ReadySystemsTest, OnlyOneEntityKeepsAMark) {
  // The mark stays with the entity that gets the event, unless a choice exists, whose key then
  // decides. A locked entity puts the event's target first again, as the last step shows.
  engine.RegisterSystem<SingleMarkSystem<Pick, PickedNode, ChoiceNode, LockedNode, LabelNode, Picked>>();
  Start();
  auto make = [&](std::int64_t key) -> IEntity& {
    IEntity& entity = world.CreateEntity("card");
    entity.AddComponentOf<Label>().Key = key;
    entity.AddComponentOf<Picked>();
    return entity;
  };
  auto marked = [&] { return world.Select<PickedNode>().ToList(); };
  using Entities = std::vector<IEntity*>;
  IEntity& a = make(1);
  world.ScheduleEventOfType<Pick>(a);
  EXPECT_EQ(marked(), Entities{&a});

  IEntity& b = make(2);
  IEntity& c = make(3);
  world.CreateEntity("choice").AddComponentOf<Choice>().Key = 2;
  // The event goes to c, but the choice has key 2, so b keeps its mark while a and c lose theirs.
  world.ScheduleEventOfType<Pick>(c);
  EXPECT_EQ(marked(), Entities{&b});

  a.AddComponentOf<Picked>();
  world.CreateEntity("lock").AddComponentOf<Locked>();
  world.ScheduleEventOfType<Pick>(a);
  EXPECT_EQ(marked(), Entities{&a});
}

TEST_F(ReadySystemsTest, StatesFollowTheirEvent) {
  engine.RegisterSystem<StateFlowSystem<DoorNode, StateMachineComponent, ClosedState, LockedNode>>();
  Start();
  IEntity& entity = world.CreateEntity("door");
  entity.AddComponentOf<Door>();
  world.ScheduleEvent(ChangeStateEvent(ClassOf<ClosedState>()), entity);
  EXPECT_TRUE(entity.HasComponentOf<Picked>());
  // LockedNode serves as a state too, so its component replaces that of ClosedState.
  world.ScheduleEvent(ChangeStateEvent(ClassOf<LockedNode>()), entity);
  EXPECT_FALSE(entity.HasComponentOf<Picked>());
  EXPECT_TRUE(entity.HasComponentOf<Locked>());
}

TEST_F(ReadySystemsTest, EntitiesAreCheckedByTheirIds) {
  Start();
  IEntity& entity = world.CreateEntity("door");
  EntityId id = entity.Id();
  EXPECT_FALSE((EntityChecks::AddWhere<Locked, Door>(id)));
  // The call returns false and still changes the entity: the same AddWhere fails before it and
  // succeeds after it.
  EXPECT_FALSE((EntityChecks::Ensure<Door, Locked, Picked>(id)));
  EXPECT_TRUE((EntityChecks::AddWhere<Locked, Door>(id)));
  EXPECT_TRUE((EntityChecks::Ensure<Door, Locked, Picked>(id)));
  EXPECT_TRUE((EntityChecks::HasAll<Door, Locked>(id)));
  EXPECT_FALSE((EntityChecks::HasAll<Door, Picked>(id)));
  // An unknown id gives false, even with an empty list of components.
  EXPECT_FALSE(EntityChecks::HasAll<>(12345));
  EXPECT_FALSE((EntityChecks::Ensure<Door, Door>(12345)));

  struct Labels {
    std::map<EntityId, Label> All;
    // The map creates a label on first access and doesn't move it when others are added, so a
    // pointer to it can be collected.
    Label& Of(EntityId id) { return All[id]; }
  } labels;
  std::vector<Label*> named;
  EntityChecks::CollectItem<&Labels::Of, &Label::Name>(labels, entity, "front", named);
  ASSERT_EQ(named.size(), 1u);
  EXPECT_EQ(named[0], &labels.All.at(id));
  EXPECT_EQ(named[0]->Name, "front");
}

TEST(ClampAngle, RemovesOneFullTurn) {
  EXPECT_EQ(ClampAngle(-400, -90, 90), -40);
  // One turn is taken off, 725 - 360 = 365, not as many as would bring it down to 5. Likewise -400
  // + 360 = -40, while 100 is within a turn and is just cut to the limit of 90.
  EXPECT_EQ(ClampAngle(725, 0, 720), 365);
  EXPECT_EQ(ClampAngle(100, -90, 90), 90);
}
