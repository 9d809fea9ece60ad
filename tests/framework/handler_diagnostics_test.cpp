/*
 * Checks the texts that tell why a handler was not called, and those that describe entities,
 * components and handlers. A handler with a pinned argument fails with an exception when no node
 * fits, and the fixture turns that into a text. Handlers with LogMismatches write a line to the
 * log instead, which a list collects. In both cases the text names the missing node and, if there
 * is one, the entity that comes closest to it.
 */
#include "framework/entities/debug_text.h"
#include "framework/exceptions.h"
#include "framework/framework_test.h"
#include "platform/runtime/runtime.h"
#include "services/logging/appender.h"

using namespace game;

namespace {

struct Wheel : PlainComponent {
  int Size = 2;
  std::vector<std::string> Marks{"a", "b"};
  std::optional<float> Wear;
  // Descriptions print the fields listed here, in this order: Wheel(Size=2, Marks=[a, b],
  // Wear=none).
  FIELDS(PlainComponent, Size, Marks, Wear)
};
struct Brake : PlainComponent {};
struct Light : PlainComponent {};
class CarGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct Tow : PlainComponent {
  std::shared_ptr<IEntity> Target;
  Ref<GameObject> Hook;
  FIELDS(PlainComponent, Target, Hook)
};

struct CarNode : Node {
  Has<CarGroup> Car;
};
// Needs four components, so that entities can match it in part and be compared by how many they
// have.
struct StopNode : Node {
  Has<CarGroup> Car;
  Has<Wheel> Front;
  Has<Brake> Disc;
  Has<Light> Lamp;
};
struct HookNode : Node {
  Has<Tow> Hook;
};
struct StopEvent : EcsEvent {};
struct PullEvent : EcsEvent {};
struct HornEvent : EcsEvent {};

class StopSystem : public EntityLookup {
 public:
  StopSystem() {
    On<&StopSystem::Stop>();
    On<&StopSystem::Pull>();
  }
  // The event's target must be a CarNode; the StopNode is then searched among the members of the
  // target's CarGroup. Pinned makes a missing StopNode an error.
  void Stop(StopEvent&, CarNode&, Pinned<Joined<CarGroup, StopNode>>) {}
  void Pull(PullEvent&, CarNode&, Pinned<Joined<CarGroup, HookNode>>) {}
};

struct DrivableNode : Node {
  Has<Wheel> Front;
  Has<Brake> Disc;
  // Excludes entities with this component, which gives the "must not have" part of a message.
  Lacks<Tow> Towed;
};
class WatchedSystem : public EntityLookup {
 public:
  WatchedSystem() {
    On<&WatchedSystem::Welcome>({.LogMismatches = true});
    On<&WatchedSystem::Sound>({.LogMismatches = true});
  }
  void Welcome(ComponentAddedEvent&, DrivableNode&) { ++Welcomed; }
  void Sound(HornEvent&, DrivableNode&, Joined<CarGroup, StopNode>) {}
  int Welcomed = 0;
};

struct WarningList : LogAppender {
  void Append(const LogRecord& record) override { Texts.emplace_back(record.Message); }
  std::vector<std::string> Texts;
};

class HandlerDiagnosticsTest : public FrameworkTest {
 protected:
  // The systems are registered before the engine starts.
  HandlerDiagnosticsTest() {
    engine.RegisterSystem<StopSystem>();
    engine.RegisterSystem<WatchedSystem>();
    Start();
  }
  // Relies on the event being handled inside ScheduleEvent, so that the exception arrives here. An
  // empty text means that the handler found all its nodes.
  template <class Event = StopEvent>
  std::string Explanation(IEntity& target) {
    try {
      Event event;
      world.ScheduleEvent(event, target);
      return "";
    } catch (const ArgumentResolutionException& error) {
      return error.Message();
    }
  }
};

}  // namespace

TEST_F(HandlerDiagnosticsTest, ShowsTheEntityWithTheMostMatchingComponents) {
  IEntity& car = world.CreateEntity("car");
  car.AddOwnGroup<CarGroup>();
  IEntity& other = world.CreateEntity("stranger");  // matches as well, but is in another group
  other.AddOwnGroup<CarGroup>();
  other.AddComponentOf<Wheel>();
  IEntity& wheel = world.CreateEntity("wheel");
  wheel.JoinGroup<CarGroup>(car);
  wheel.AddComponentOf<Wheel>();

  const std::string text = "StopSystem.Stop is not called for StopEvent on " + car.ToText() +
                           ": no StopNode in the CarGroup of " + car.ToText();
  // The wheel has two of the four components and the car only its group, so the wheel is shown.
  EXPECT_EQ(Explanation(car), text + "; " + wheel.ToText() + " has [CarGroup,Wheel] and lacks [Brake,Light]");
  other.AddComponentOf<Brake>();
  other.AddComponentOf<Light>();
  // The stranger now has three of the four and wins over the wheel, even from another group. Its
  // group is listed neither as present nor as lacking. The words after << appear only when the
  // check fails and are not part of the expected text.
  EXPECT_EQ(Explanation(car), text + "; " + other.ToText() + " has [Wheel,Brake,Light]") << "but another CarGroup";
  // No entity has a Tow, so there is no closest one and the text ends after the group.
  EXPECT_EQ(Explanation<PullEvent>(car), "StopSystem.Pull is not called for PullEvent on " + car.ToText() +
                                             ": no HookNode in the CarGroup of " + car.ToText());
  wheel.AddComponentOf<Brake>();
  wheel.AddComponentOf<Light>();
  // The wheel is now a full StopNode in the car's own group, so the handler is called.
  EXPECT_EQ(Explanation(car), "");
}

TEST_F(HandlerDiagnosticsTest, LogsWhatTheTargetLacks) {
  auto log = std::make_shared<WarningList>();
  LogOutput::ConfigureWithAppender(log);
  // Restores the log even if the test leaves early.
  ScopeExit stop(&Log::ResetRoot);
  // Empties the list as it reads it, so each check sees only the lines since the last one.
  auto takeLog = [&] { return std::exchange(log->Texts, {}); };
  using Lines = std::vector<std::string>;
  const std::string welcome = "WatchedSystem.Welcome is not called for ComponentAddedEvent on ";
  const std::string sound = "WatchedSystem.Sound is not called for HornEvent";

  IEntity& decoy = world.CreateEntity("decoy");
  decoy.AddComponentOf<Light>();
  EXPECT_EQ(takeLog(), Lines());  // the node does not mention the component
  IEntity& entity = world.CreateEntity("car");
  const std::string car = entity.ToText();
  entity.AddComponentOf<Wheel>();
  EXPECT_EQ(takeLog(), Lines{welcome + car + ": no DrivableNode; " + car + " has [Wheel] and lacks [Brake]"});
  world.ScheduleEventOfType<HornEvent>(decoy);
  // The decoy's Light is not part of the node, so it is not mentioned and there is no "has" part.
  EXPECT_EQ(takeLog(),
            Lines{sound + " on " + decoy.ToText() + ": no DrivableNode; " + decoy.ToText() + " lacks [Wheel,Brake]"});
  entity.AddComponentOf<Brake>();
  EXPECT_EQ(takeLog(), Lines());
  world.ScheduleEventOfType<HornEvent>(entity);
  // The target fits DrivableNode, but the joined node is missing. The text first names the group
  // that the car lacks for the join, then the closest candidate, which is the car itself with two
  // of four components.
  EXPECT_EQ(takeLog(), Lines{sound + " on " + car + ": no StopNode; " + car + " lacks [CarGroup]; " + car +
                             " has [Wheel,Brake] and lacks [CarGroup,Light]"});
  entity.AddComponentOf<Tow>();
  world.ScheduleEventOfType<HornEvent>(entity);
  // A single line is expected, so adding the Tow has logged nothing by itself.
  EXPECT_EQ(takeLog(),
            Lines{sound + " on " + car + ": no DrivableNode; " + car + " has [Wheel,Brake] and must not have [Tow]"});
}

TEST_F(HandlerDiagnosticsTest, DescribesEntitiesComponentsAndHandlers) {
  IEntity& entity = world.CreateEntity("front");
  entity.AddComponentOf<Wheel>();
  EXPECT_EQ(DebugText::DescribeObject(entity.GetComponentOf<Wheel>()), "Wheel(Size=2, Marks=[a, b], Wear=none)");
  EXPECT_EQ(DebugText::DescribeObject(Brake()), "Brake");
  Runtime runtime;
  Tow tow;
  EXPECT_EQ(DebugText::DescribeObject(tow), "Tow(Target=none, Hook=none)");
  tow.Target = entity.Share();
  tow.Hook = GameObject::Create("hook");
  EXPECT_EQ(DebugText::DescribeObject(tow), "Tow(Target=" + entity.ToText() + ", Hook=hook)");
  EXPECT_EQ(DebugText::FormatList({}), "[]");
  // An empty optional adds an empty text but keeps its separator.
  EXPECT_EQ(DebugText::JoinEnumerable(std::vector<std::optional<std::string>>{{}, "x"}, "|"), "[|x]");
  std::string id = std::to_string(entity.Id());
  // EntityRegisteredComponent is on the entity although the test never added it.
  EXPECT_EQ(DebugText::DescribeEntityWithComponents(entity), "front (" + id + ") [EntityRegisteredComponent,Wheel]");
  EXPECT_EQ(EntityDump::Describe(false), id + " front\n  EntityRegisteredComponent\n  Wheel\n");
  EXPECT_EQ(DebugText::DescribeEntity(Injected<IEngineInternal>()->SharedTarget()), "system target");
  // Handlers keep the order in which the constructor names them, so the first is Stop.
  EXPECT_EQ(DebugText::MethodSignature(StopSystem().Methods()[0]),
            "StopSystem.Stop(StopEvent, CarNode, pinned Joined<CarGroup, StopNode>)");
}
