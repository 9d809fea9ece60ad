#include <gtest/gtest.h>

#include "framework/engine/engine.h"

using namespace game;

namespace {

struct HornComponent : PlainComponent {
  int Sounded = 0;
};
struct BodyComponent : PlainComponent {};
struct DestroyedComponent : PlainComponent {};
class SideGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

struct HornEvent : EcsEvent {
  int Heard = 0;
};

class HornSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<HornComponent> Horn;
    Has<BodyComponent> Body;
    Lacks<DestroyedComponent> Alive;
  };
  HornSystem() { On<&HornSystem::Sound>(); }
  void Sound(HornEvent& event, VehicleNode& vehicle, Joined<SideGroup, NodeList<VehicleNode>> mates) {
    ++vehicle.Horn->Sounded;
    event.Heard += static_cast<int>(mates.size());
  }
};

}  // namespace

TEST(Sending, ReachesTheNodeAndItsGroup) {
  Engine engine(nullptr, std::make_shared<GroupRegistry>());
  engine.RegisterSystem<HornSystem>();
  engine.Start();
  IEngine& world = engine.GetEngine();
  IEntity& a = world.CreateEntity("a");
  IEntity& b = world.CreateEntity("b");
  for (IEntity* entity : {&a, &b}) {
    entity->AddComponentOf<HornComponent>();
    entity->AddComponentOf<BodyComponent>();
    entity->JoinGroup<SideGroup>(a);
  }
  HornEvent event;
  world.ScheduleEvent(event, a);
  EXPECT_EQ(event.Heard, 2);
  EXPECT_EQ(a.GetComponentOf<HornComponent>().Sounded, 1);

  b.AddComponentOf<DestroyedComponent>();
  world.ScheduleEvent(event, a);
  world.ScheduleEvent(event, b);
  EXPECT_EQ(event.Heard, 3);
  world.DeleteEntity(a);
  engine.EndFrame();
}
