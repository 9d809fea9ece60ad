#include "framework/entities/debug_text.h"
#include "framework/exceptions.h"
#include "framework/framework_test.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

struct Wheel : PlainComponent {
  int Size = 2;
  std::vector<std::string> Marks{"a", "b"};
  std::optional<float> Wear;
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
struct StopNode : Node {
  Has<CarGroup> Car;
  Has<Wheel> Front;
  Has<Brake> Disc;
  Has<Light> Lamp;
};
struct StopEvent : EcsEvent {};

class StopSystem : public EntityLookup {
 public:
  StopSystem() { On<&StopSystem::Stop>(); }
  void Stop(StopEvent&, CarNode&, Pinned<Joined<CarGroup, StopNode>>) {}
};

class HandlerDiagnosticsTest : public FrameworkTest {
 protected:
  HandlerDiagnosticsTest() {
    engine.RegisterSystem<StopSystem>();
    Start();
  }
  std::string Explanation(IEntity& target) {
    try {
      StopEvent event;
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

  std::string text = Explanation(car);
  EXPECT_EQ(text, "StopSystem.Stop found no StopNode; closest is " + wheel.ToText() +
                      ", which has [CarGroup,Wheel] and lacks [Brake,Light]");
  wheel.AddComponentOf<Brake>();
  wheel.AddComponentOf<Light>();
  EXPECT_EQ(Explanation(car), "");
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
  EXPECT_EQ(DebugText::JoinEnumerable(std::vector<std::optional<std::string>>{{}, "x"}, "|"), "[|x]");
  std::string id = std::to_string(entity.Id());
  EXPECT_EQ(DebugText::DescribeEntityWithComponents(entity), "front (" + id + ") [EntityRegisteredComponent,Wheel]");
  EXPECT_EQ(EntityDump::Describe(false), id + " front\n  EntityRegisteredComponent\n  Wheel\n");
  EXPECT_EQ(DebugText::DescribeEntity(Injected<IEngineInternal>()->SharedTarget()), "system target");
  EXPECT_EQ(DebugText::MethodSignature(StopSystem().Methods()[0]),
            "StopSystem.Stop(StopEvent, CarNode, pinned Joined<CarGroup, StopNode>)");
}
