/*
 * Tests surfaces that stand on the ground in front of vehicles: which colour they show, where they
 * are put, how they react to hits, and when modules are available. The fixture registers a prefab
 * on the map, from which the entities get their objects. Place supplies the pose directly, while
 * Deploy leaves it to the client that controls the owner. The colour is read back as a number from
 * the material in use.
 */
#include "battle/world/objects/ground_object.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/world/objects/deploy_placement.h"
#include "battle/world/objects/keyed_spawning.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

// _Side tells the two materials apart: the default of 1 marks the normal one, and the fixture sets
// 2 on the alternate.
const std::string SurfaceShader =
    Shader::Define({.Name = "TestSurface",
                    .Properties = {{"_Value", PropertyKind::Float, 0.7f}, {"_Side", PropertyKind::Float, 1.0f}}});

class GroundObjectTest : public testing::Test {
 protected:
  GroundObjectTest() {
    // Made before Prefab() is called, which hands it to the surface.
    alternate = New<Material>(Shader::Find(SurfaceShader));
    alternate->SetFloat("_Side", 2);
    Ref<PrefabLibraryComponent> library = GameObject::Create("Map")->AddComponent<PrefabLibraryComponent>();
    library->Prefabs.Add(std::string(PrefabKeys::GroundObject), Prefab());
    world.Engine().CreateEntity("Map").AddComponent(library);
  }

  Ref<GameObject> Prefab() {
    return GameObject::Prefab("Shield", [this](GameObject& object) {
      object.AddComponent<EntityBehaviour>();
      object.AddComponent<Animator>();
      Ref<MeshRenderer> look = object.AddComponent<MeshRenderer>();
      look->SetSharedMaterial(New<Material>(Shader::Find(SurfaceShader)));
      Ref<ImpactRipple> ripple = object.AddComponent<ImpactRipple>();
      ripple->Renderer = look;
      ripple->RippleExtent = 1;
      ripple->RippleSteps = 4;
      Ref<GroundObject> surface = object.AddComponent<GroundObject>();
      surface->SurfaceRenderer = look;
      surface->Ripple = ripple;
      surface->AlternateMaterial = alternate;
      surface->HitClips = {New<AudioClip>("Clang", 1.0f)};
      surface->SoundPrefab = GameObject::Prefab("Sound", [](GameObject& sound) {
                               sound.AddComponent<AudioSource>();
                             })->GetComponent<AudioSource>();
      // Runs through pointers to the two collider members, so that each gets a child with a box of
      // its own.
      for (Ref<Collider> GroundObject::* side : {&GroundObject::ColliderA, &GroundObject::ColliderB}) {
        object.Child("Side", [&](GameObject& child) {
          Ref<BoxCollider> box = child.AddComponent<BoxCollider>();
          box->Size = Vector3(4, 4, 0.5f);
          (*surface).*side = box;
        });
      }
    });
  }

  // Adds a surface whose pose is known from the start. Its object is spawned without a frame in
  // between, and callers read the colour right after the return.
  IEntity& Place(const Vector3& position, int side) {
    IEntity& object = world.Engine().CreateEntity("Shield");
    object.JoinGroup<TeamGroupComponent>(side);
    object.AddComponentOf<TeamComponent>([&](auto& team) { team.Team = static_cast<std::uint8_t>(side); });
    object.AddComponentOf<PlacementPoseComponent>([&](PlacementPoseComponent& placement) {
      placement.Pose.Position = position;
      placement.Pose.Orientation = Quaternion::Identity;
    });
    return object;
  }
  /// Adds a surface as the server shares it. The client that controls the owner places it in front of the vehicle.
  IEntity& Deploy(const BattleVehicle& owner, int side) {
    IEntity& object = world.Engine().CreateEntity("Shield");
    object.JoinGroup<VehicleGroupComponent>(*owner.Vehicle);
    object.JoinGroup<TeamGroupComponent>(side);
    object.AddComponentOf<TeamComponent>([&](auto& team) { team.Team = static_cast<std::uint8_t>(side); });
    object.AddComponentOf<DeployedObjectComponent>();
    // Gives the owner's client the chance to add the pose. For a vehicle controlled elsewhere the
    // entity comes back without one.
    world.Frame();
    return object;
  }
  static float LookOf(IEntity& entity) {
    return SurfaceOf(entity).SurfaceRenderer->SharedMaterial()->GetFloat("_Side");
  }
  // Needs a spawned root: the references are followed without a check.
  static GroundObject& SurfaceOf(IEntity& entity) {
    return *entity.GetComponentOf<SpawnedRootComponent>().Root->GetComponent<GroundObject>();
  }

  BattleWorld world;
  Ref<Material> alternate;
};

}  // namespace

TEST_F(GroundObjectTest, GetsItsColourAndPlaceWhenTheyAreKnown) {
  world.LevelGround();
  // Placed while no local vehicle exists; the colour must hold once a vehicle has joined side 1.
  IEntity& friendly = Place({0, 0, 7.5f}, 1);
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  vehicle.AddComponentOf<DriveInputComponent>();
  vehicle.JoinGroup<TeamGroupComponent>(1);
  EXPECT_EQ(LookOf(friendly), 1);
  const BattleVehicle other = world.Add({.Position = {40, 0, 0}});
  EXPECT_FALSE(Deploy(other, 1).HasComponentOf<PlacementPoseComponent>())
      << "the other vehicle may have moved since then";
}

TEST_F(GroundObjectTest, SpectatorsSeeTheColoursOfTheSideThatTheyWatch) {
  world.LevelGround();
  IEntity &first = Place({0, 0, 7.5f}, 1), &second = Place({0, 0, 30}, 2);
  // Reads both materials anew on each call, because joining the player changes them without a
  // frame in between.
  const auto looks = [&] { return std::pair(LookOf(first), LookOf(second)); };
  EXPECT_EQ(looks(), std::pair(1.0f, 2.0f)) << "a spectator without a side";
  IEntity& player = world.Engine().CreateEntity("Player");  // has lost the only vehicle
  player.AddComponentOf<LocalPlayerComponent>();
  player.JoinGroup<TeamGroupComponent>(2);
  EXPECT_EQ(looks(), std::pair(2.0f, 1.0f));
}

TEST_F(GroundObjectTest, HasTheColourOfItsSideAndRipplesWhereItIsHit) {
  world.LevelGround();
  IEntity& hostile = Place({0, 0, 7.5f}, 2);  // placed before the player joined
  BattleVehicle own = world.Add({.IsOwn = true, .Side = 1});
  IEntity& friendly = Deploy(own, 1);
  EXPECT_LT(Vector3::Distance(SurfaceOf(friendly).GetTransform()->Position(), {0, 0, 7.3f}), 0.02f);
  EXPECT_EQ(LookOf(friendly), 1);
  EXPECT_EQ(LookOf(hostile), 2);
  EXPECT_EQ(LookOf(Place({0, 0, 30}, 2)), 2);
  // With no team group, the side component decides: 0 gives the normal material, which reads 1,
  // and 1 gives the alternate, which reads 2. Each object is deleted again, and the count of
  // surfaces at the end relies on that.
  for (int side : {0, 1}) {  // surfaces without an owner
    IEntity& object = world.Engine().CreateEntity("Shield");
    object.AddComponentOf<TeamComponent>();
    object.AddComponentOf<DeployedSideComponent>([=](auto& look) { look.Side = static_cast<std::uint8_t>(side); });
    object.AddComponentOf<PlacementPoseComponent>([](auto& place) { place.Pose.Orientation = Quaternion::Identity; });
    EXPECT_EQ(LookOf(object), side + 1);
    world.Engine().DeleteEntity(object);
  }
  EXPECT_EQ(SurfaceOf(hostile).ColliderA->GetGameObject()->Layer, 23);
  Ref<EntityLink> link = SurfaceOf(hostile).GetComponent<EntityLink>();
  EXPECT_EQ(link->Team, 2);
  EXPECT_EQ(link->OwnerEntity.get(), &hostile);

  HitListEvent hit;
  // The boxes are 0.5 deep, so their front faces lie at 7.3 - 0.25 = 7.05 and 7.5 - 0.25 = 7.25.
  // Of these two, the first alone takes the hit and moves its NextSlot on.
  hit.Surface = StaticHit{{1, 1, 7}, {0, 0, -1}};  // 5 cm in front of the first surface, 25 cm in front of the second
  own.Weapon->ScheduleEvent(hit);
  Ref<Material> material = SurfaceOf(friendly).Ripple->RippleMaterial;
  EXPECT_EQ(material->GetVector(ImpactRipple::CentreProperty(0)).X, 1);
  EXPECT_EQ(SurfaceOf(friendly).Ripple->NextSlot, 1);
  EXPECT_EQ(SurfaceOf(hostile).Ripple->NextSlot, 0);
  // RippleSteps is 4, so each frame adds a quarter. The slot still counts as running while it
  // shows 1 and is done one frame later.
  for (float expected : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}) {
    EXPECT_EQ(material->GetFloat(ImpactRipple::RippleProperty(0)), expected);
    EXPECT_FALSE(SurfaceOf(friendly).Ripple->Slots[0].IsDone());
    world.Frame();
  }
  EXPECT_TRUE(SurfaceOf(friendly).Ripple->Slots[0].IsDone());

  // The last one, because vehicles have sounds of their own.
  Ref<AudioSource> sound = Object::FindObjectsOfType<AudioSource>().back();
  EXPECT_EQ(sound->Clip->Name(), "Clang");
  // The clip lasts 1 s, so by now the sound object has removed itself and the reference tests as
  // false.
  world.Run(1.4f);
  EXPECT_FALSE(sound);

  // The hit above used slot 0, so these go to slots 1, 2, 3, 4, 0 and 1 again, where X = 5
  // replaces X = 0.
  for (int i = 0; i < 6; ++i) SurfaceOf(friendly).PlayEffectAt({static_cast<float>(i), 0, 0}, false);
  EXPECT_EQ(material->GetVector(ImpactRipple::CentreProperty(1)).X, 5) << "the sixth takes the slot of the first";

  world.Engine().DeleteEntity(friendly);
  world.Frame();
  // The hostile surface at 7.5 and the unnamed one at 30 remain.
  EXPECT_EQ(Object::FindObjectsOfType<GroundObject>().size(), 2);
}

TEST_F(GroundObjectTest, IsPlacedOnTheGroundAhead) {
  // One layout of ground boxes with the position expected for it. HasGround is kept apart because
  // a pose is computed even where there is no ground.
  struct Case {
    const char* Name;
    std::vector<std::pair<Vector3, Vector3>> Boxes;  // centre and size
    Vector3 Expected;
    bool HasGround = true;
  };
  const Vector3 plate{20, 2, 20};
  // The top of a box is its centre plus half its height: -1 + 1 = 0 for the plate, 0 + 2.5 = 2.5
  // for the step. The gap is 2 wide and the bump rises to 0.3, yet both poses stay at 0, the
  // height of the ground beside them. With no ground, or with its top down at -9, the pose keeps
  // the vehicle's own height of 0.5.
  for (const Case& now : std::vector<Case>{
           {"level ground", {{{0, -1, 0}, plate}}, {0, 0, 7.3f}},
           {"a gap straight ahead", {{{-6, -1, 7}, {10, 2, 8}}, {{6, -1, 7}, {10, 2, 8}}}, {0, 0, 7.3f}},
           {"a bump between level sides", {{{0, -1, 0}, plate}, {{0, -0.2f, 7.3f}, {1, 1, 1}}}, {0, 0, 7.3f}},
           {"a step up", {{{0, 0, 10}, {20, 5, 10}}}, {0, 2.5f, 7.3f}},
           {"nothing", {}, {0, 0.5f, 7.3f}, false},
           {"ground too far below", {{{0, -10, 0}, plate}}, {0, 0.5f, 7.3f}, false}}) {
    std::vector<Ref<GameObject>> ground;
    for (auto& [centre, size] : now.Boxes) ground.push_back(world.Ground(centre, size));
    Ref<GameObject> vehicle = GameObject::Create("Vehicle");
    vehicle->GetTransform()->SetPosition({0, 0.5f, 0});
    EXPECT_EQ(DeployPlacement::HasGroundAhead(*vehicle->GetTransform()), now.HasGround) << now.Name;
    MovementState pose = DeployPlacement::ComputePose(*vehicle->GetTransform())->Pose;
    EXPECT_LT(Vector3::Distance(pose.Position, now.Expected), 0.001f) << now.Name << pose.Position.ToText();
    EXPECT_EQ(pose.Orientation, Quaternion::Identity) << now.Name;
    // Removed at once rather than at the end of a frame, because no frame runs before the next
    // case builds its ground.
    for (auto& each : ground) Object::DestroyImmediate(each);
  }
}

TEST_F(GroundObjectTest, ModulesAreMarkedAsAvailableOrUnavailable) {
  world.LevelGround();
  BattleVehicle own = world.Add({.IsOwn = true});
  auto make = [&](auto fill) -> IEntity& {
    IEntity& module = world.Engine().CreateEntity("Module");
    module.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
    // Each module starts with a charge of 0.5; fill then adds the condition to be tested.
    module.AddComponentOf<WeaponCharge>([](auto& charge) { charge.Value = 0.5f; });
    fill(module);
    return module;
  };
  IEntity& ground = make([](IEntity& module) { module.AddComponentOf<NeedsGroundAhead>(); });
  auto needs = [](float threshold) {
    return [=](IEntity& module) { module.AddComponentOf<NeedsCharge>([=](auto& n) { n.Threshold = threshold; }); };
  };
  IEntity& charged = make(needs(0.4f));
  // The charge must exceed the threshold: 0.5 passes 0.4 above but not 0.5 here.
  IEntity& uncharged = make(needs(0.5f));
  // Its charge does not exceed 0.5 either, but a progress of 3 against a reserve of 1 makes up for
  // it.
  IEntity& reserve = make([](IEntity& module) {
    module.AddComponentOf<NeedsChargeOrReserve>([](auto& n) {
      n.Threshold = 0.5f;
      n.Reserve = 1;
    });
    module.AddComponentOf<DeployProgress>([](auto& progress) { progress.Value = 3; });
  });
  IEntity& spent = make([](IEntity& module) {
    module.AddComponentOf<NeedsChargesOrObjects>();
    module.AddComponentOf<DeployProgress>([](auto& progress) { progress.Value = 3; });
  });
  world.Frame();
  for (IEntity* module : {&ground, &charged, &reserve}) EXPECT_TRUE(module->HasComponentOf<AvailableMarker>());
  for (IEntity* module : {&uncharged, &spent}) {
    EXPECT_TRUE(module->HasComponentOf<UnavailableMarker>());
    EXPECT_FALSE(module->HasComponentOf<AvailableMarker>());
  }
  EXPECT_EQ(reserve.GetComponentOf<DeployProgress>().Value, 3);
  // Where this condition fails, the progress of 3 goes back to 0 as well, unlike that of reserve.
  EXPECT_EQ(spent.GetComponentOf<DeployProgress>().Value, 0);

  Press(KeyCode::Space);
  world.Run(0.1f);
  EXPECT_TRUE(reserve.HasComponentOf<TriggerFiringState>());
  EXPECT_FALSE(spent.HasComponentOf<TriggerFiringState>());
  // Losing control marks the module at once, with no frame before the check, although the ground
  // ahead is still there.
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_TRUE(ground.HasComponentOf<UnavailableMarker>());
}
