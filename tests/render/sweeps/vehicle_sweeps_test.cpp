#include "render/sweeps/vehicle_sweeps.h"

#include <gmock/gmock.h>

#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/runtime/runtime.h"
#include "render/scenery/map_systems.h"

using namespace game;
using testing::ElementsAre;
using namespace test;

namespace {

/// A vehicle with two parts.
class VehicleSweepsTest : public MapSystems {
 protected:
  VehicleSweepsTest() {
    group = std::make_shared<VehicleGroupComponent>(vehicle.Id());
    vehicle.AddComponent(group);
    Ref<SweepShaders> shaders = GameObject::Create("Hull")->AddComponent<SweepShaders>();
    shaders->Enemy = glow;
    vehicle.AddComponent(shaders);
    vehicle.AddComponentOf<PartRendererComponent>([&](auto& look) { look.Renderer = NewRenderer(); });
  }
  Ref<Renderer> NewRenderer() {
    Ref<Renderer> renderer = GameObject::Create("Part")->AddComponent<MeshRenderer>();
    renderer->SetMaterial(New<Material>(Shader::Find(Shader::Define({.Name = "Paint"}))));
    return renderer;
  }
  template <class Kit>
  void AddKit() {
    Ref<Kit> kit = sweep->GetGameObject()->AddComponent<Kit>();
    kit->Sweep = sweep;
    kit->Builder = sweep->GetGameObject()->AddComponent<SweepBuilder>();
    vehicle.AddComponent(kit);
  }
  void AddPart() {
    IEntity& part = Entity();
    part.AddComponent(group);
    part.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = turret->GetGameObject(); });
    part.AddComponentOf<PartRendererComponent>([&](auto& look) { look.Renderer = turret; });
    part.AddComponent(turret->GetGameObject()->AddComponent<SweptPartComponent>());
  }

  IEntity& vehicle = Entity();
  std::shared_ptr<VehicleGroupComponent> group;
  Ref<Shader> glow = Shader::Find(Shader::Define({.Name = "Glow"}));
  Ref<Renderer> turret = NewRenderer();
  Ref<MaterialSweep> sweep = GameObject::Create("Sweep")->AddComponent<MaterialSweep>();
};

}  // namespace

TEST_F(VehicleSweepsTest, MarkedSweepRunsWhileItIsRequested) {
  sweep->DurationOverride = 5;
  AddKit<MarkedSweepKit>();
  AddPart();
  vehicle.AddComponentOf<SweepWantedMarker>();
  EXPECT_FALSE(sweep->Enabled()) << "painting would end it";
  vehicle.AddComponentOf<PartPainted>();
  EXPECT_TRUE(sweep->Enabled());
  EXPECT_EQ(turret->Material()->Shader(), glow);
  vehicle.AddComponentOf<DestroyedComponent>();
  engine.GetEngine().ScheduleEventOfType<MovementSnappedEvent>(vehicle);
  EXPECT_FALSE(sweep->Enabled()) << "a wreck has other materials";
  vehicle.RemoveComponentOf<DestroyedComponent>();
  engine.GetEngine().ScheduleEventOfType<MovementSnappedEvent>(vehicle);
  EXPECT_TRUE(sweep->Enabled());
  vehicle.RemoveComponentOf<SweepWantedMarker>();
  EXPECT_FALSE(sweep->Enabled());
  EXPECT_THAT(*heard, ElementsAre("+SecondSweep", "-SecondSweep", "+SecondSweep", "-SecondSweep"));
}

TEST_F(VehicleSweepsTest, ShaderDependsOnTheSideOfTheVehicle) {
  SweepShaders& shaders = vehicle.GetComponentOf<SweepShaders>();
  shaders.Own = Shader::Find(Shader::Define({.Name = "OwnGlow"}));
  shaders.Ally = Shader::Find(Shader::Define({.Name = "AllyGlow"}));
  AddKit<MarkedSweepKit>();
  AddPart();
  auto shown = [&] {
    engine.GetEngine().ScheduleEventOfType<SweepStartEvent>(vehicle);
    return turret->Material()->Shader()->Name();
  };
  IEntity& own = Entity();
  own.AddComponentOf<DriveInputComponent>();
  own.JoinGroup<TeamGroupComponent>(1);
  EXPECT_EQ(shown(), "Glow");
  vehicle.JoinGroup<TeamGroupComponent>(1);
  EXPECT_EQ(shown(), "AllyGlow");
  own.RemoveComponentOf<DriveInputComponent>();
  vehicle.AddComponentOf<DriveInputComponent>();
  EXPECT_EQ(shown(), "OwnGlow");
}

TEST_F(VehicleSweepsTest, TimedSweepEndsByItselfOrWithItsCause) {
  AddPart();
  AddKit<TimedSweepKit>();
  IEntity& effect = Entity();
  effect.AddComponent(group);
  effect.AddComponentOf<SweepLengthComponent>([](auto& length) { length.Milliseconds = 1500; });
  EXPECT_EQ(std::pair(sweep->Cycles, sweep->PauseTime), std::pair(1, 0.25f));
  EXPECT_THAT(*heard, ElementsAre("+FirstSweep"));
  runtime.Advance(2, 0.05f);
  EXPECT_THAT(*heard, ElementsAre("+FirstSweep", "-FirstSweep"));

  effect.RemoveComponentOf<SweepLengthComponent>();
  effect.AddComponentOf<SweepLengthComponent>([](auto& length) { length.Milliseconds = 9000; });
  effect.RemoveComponentOf<SweepLengthComponent>();
  EXPECT_FALSE(sweep->Enabled());
  EXPECT_EQ(heard->size(), 4u);
}

TEST_F(VehicleSweepsTest, SelfStartedSweepStopsWithItsMarkerOrItsKit) {
  AddKit<SelfStartedSweepKit>();
  AddPart();
  sweep->PlayLooping(glow);
  vehicle.AddComponentOf<SweepWantedMarker>();
  vehicle.RemoveComponentOf<SweepWantedMarker>();
  EXPECT_FALSE(sweep->Enabled());
  sweep->PlayLooping(glow);
  vehicle.RemoveComponentOf<SelfStartedSweepKit>();
  EXPECT_FALSE(sweep->Enabled());
  EXPECT_THAT(*heard, ElementsAre("+ThirdSweep", "-ThirdSweep", "-ThirdSweep"));
}
