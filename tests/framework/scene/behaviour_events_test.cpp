/*
 * Checks how a behaviour in the scene sends events to its bound entity, and how EventDispatch
 * behaves with and without an engine in the ServiceRegistry. PressSystem appends the name of each
 * target to the event and counts its calls, so a test sees both who was reached and whether anyone
 * was.
 */
#include "framework/scene/behaviour_events.h"

#include <gtest/gtest.h>

#include "framework/engine_world.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

struct PressedEvent : EcsEvent {
  std::string Heard;
};
class PressSystem : public EntityLookup {
 public:
  PressSystem() { On<&PressSystem::Press>(); }
  void Press(PressedEvent& event, Each<Node> target) {
    event.Heard += target->Entity->Name() + " ";
    ++Count;
  }
  // Outlives the engine, so a test that reads it has to set it to 0 first.
  static inline int Count = 0;
};
class BoundButton : public EntityBoundBehaviour {};

}  // namespace

TEST(BehaviourEvents, ReachTheBoundEntityWhileEnabled) {
  Runtime runtime;
  auto world = EngineWorld::With<PressSystem>();
  PressSystem::Count = 0;
  auto button = GameObject::Create("button")->AddComponent<BoundButton>();
  // Disabled beforehand, so that the check after Bind shows that Bind itself enables the
  // behaviour.
  button->SetEnabled(false);
  EXPECT_THROW(button->RaiseEvent<PressedEvent>(), Error);  // the behaviour has no entity
  button->Bind(world.Make<>("door"));
  EXPECT_TRUE(button->Enabled());
  button->ScheduleOnEntityIfEnabled<PressedEvent>();
  EXPECT_EQ(PressSystem::Count, 1);
  button->SetEnabled(false);
  button->ScheduleOnEntityIfEnabled<PressedEvent>();
  EXPECT_EQ(PressSystem::Count, 1);
  // This variant ignores the enabled state, so the count rises although the behaviour is off.
  button->ScheduleOnEntity<PressedEvent>();
  EXPECT_EQ(PressSystem::Count, 2);
}

TEST(BehaviourEvents, DispatchWithoutAnEngineDoesNothing) {
  ServiceRegistry::Reset();
  EXPECT_EQ(EventDispatch::ScheduleNew<PressedEvent>().Heard, "");
  auto engine = std::make_shared<Engine>(nullptr, std::make_shared<GroupRegistry>());
  engine->RegisterSystem<PressSystem>();
  engine->Start();
  ServiceRegistry::Instance().Register<IEngineService>(engine);
  ServiceRegistry::Instance().Register<IEngineInternal>(engine);
  // Without a target the event goes to an entity with this name, not to nobody.
  EXPECT_EQ(EventDispatch::ScheduleNew<PressedEvent>().Heard, "system target ");
  EXPECT_EQ(EventDispatch::ScheduleNew<PressedEvent>(&engine->GetEngine().CreateEntity("x")).Heard, "x ");

  struct Pools : EngineListener {
    RecyclingPool<std::string>& Texts = CreatePool<std::string>([](std::string& text) { text.clear(); });
  } pools;
  std::string& first = pools.Texts.Take();
  first = "used";
  // The first text is still lent out, so the pool has to hand out another object. EndObservers
  // takes the texts back.
  EXPECT_NE(&pools.Texts.Take(), &first);
  engine->Root().EndObservers();
  EXPECT_EQ(&pools.Texts.Take(), &first);  // the same object, but emptied
  EXPECT_EQ(first, "");
  ServiceRegistry::Reset();
}
