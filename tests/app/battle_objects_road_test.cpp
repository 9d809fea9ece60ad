/*
 * Drives the real client against a practice server in the same process, without any input from the
 * battle's own rules for the extra objects. The first test shares entities as bare component
 * lists, lets the client build them, and then checks prefabs, positions and markers. It goes on to
 * use the module, drive into the box, take components away and give them back, and finally end the
 * battle. The second test removes a vehicle while a mine linked to it is being destroyed. Server
 * calls reach the client only while the game runs, so each change is followed by a run before its
 * result is checked.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "app/scenes/error_reporter.h"
#include "battle/teams/team_relations.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/objects/deploy_placement.h"
#include "battle/world/objects/ground_object.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/objects/prefab_instance.h"
#include "battle/world/objects/ready_light.h"
#include "framework/entities/entity_pool.h"
#include "framework/make.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/companion.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "platform/machine/testing.h"
#include "practice/practice_player.h"
#include "render/decals/impact_mark.h"

using namespace game;

namespace {

// The objects use fixed ids of their own, so the server calls and the client lookups below can
// name the same entity. Each id must stay unique.
constexpr EntityId Box = 5001, Mine = 5002, Shield = 5003, Drone = 5004, Unknown = 5005, Module = 5006,
                   SecondGun = 5007, UnknownVehicle = 5009, UnknownMark = 5010;

// Dereferences the lookup directly, so the id must already have reached the client and must still
// exist there.
IEntity& Known(EntityId id) { return *Injected<EntityPool>()->TryGetEntity(id); }
// Works only for entities whose root object has been spawned. The result belongs to the current
// root, so it is looked up again for each check instead of being kept.
Transform& RootOf(EntityId id) { return *Known(id).GetComponentOf<SpawnedRootComponent>().Root->GetTransform(); }

/// Removes each component of the entity and adds it again, first immediately and then after a pause.
void ShareAgain(test::GameRun& run, ServerClient& server, ServerEntity& entity) {
  for (const ComponentPointer& part : entity.Components()) {
    // The round without a pause puts removal and addition close together. The round with 0.4 gives
    // the client time to react to the missing component before it returns.
    for (float pause : {0.0f, 0.4f}) {
      server.Remove(entity, ClassOf(*part));
      run.Run(pause);
      server.Add(entity, part);
      run.Run(0.4f);
    }
    // Checked once per component, after both rounds, so that the message names the component that
    // caused the error. A failed ASSERT leaves only this helper, which is why the caller wraps it
    // in ASSERT_NO_FATAL_FAILURE.
    ASSERT_FALSE(ErrorReporter::Shown()) << ClassOf(*part).Name << " of " << entity.Id();
  }
}

}  // namespace

TEST(BattleObjectsRoad, ObjectsFromTheServerAppearOnTheMap) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const IEntity& vehicle = test::EnterBattle(run);
  // Every expected position below is measured from this point. That works because the vehicle gets
  // no driving key until W is pressed near the end.
  const Vector3 start = vehicle.GetComponentOf<RigidbodyComponent>().Rigidbody->Position();
  // Returns an initializer that holds its own copies of the values. Its parameter is generic
  // because box and mine use different position components: ahead(20, 10) gives start + (0, 10,
  // 20), which is 20 along z and 10 up.
  auto ahead = [&](float distance, float height) {
    return [=](auto& place) { place.Position = start + Vector3(0, height, distance); };
  };

  ServerClient& server = machine.Server.Player().Client;
  // One group component, keyed by the vehicle's id, is put into several of the entities below and
  // ties them to the player's vehicle.
  auto group = std::make_shared<VehicleGroupComponent>(vehicle.Id());
  server.Share(Box, {Make<ModelKeyComponent>([](auto& model) { model.Key = "Crate"; }),
                     Make<BoxKindKeyComponent>([](auto& kind) { kind.Key = "CrateKind"; }),
                     Make<BoxDropSettings>([](auto& drop) { drop.FallSpeed = 0; }),
                     Make<BoxDropTimeComponent>([](auto& drop) { drop.StartTime = GameTime::Now(); }),
                     Make<BoxPositionComponent>(ahead(20, 10)), Make<BoxRotationComponent>()});
  // The order of this list matters: the variant comes last, after the prefab key and the position,
  // and the name check below expects it to count all the same.
  server.Share(Mine, {group, Make<PrefabKeyComponent>([](auto& key) { key.Key = "mine"; }),
                      Make<ObjectRadiusComponent>([](auto& area) { area.Radius = 3; }),
                      Make<ObjectPositionComponent>(ahead(40, 4)),
                      Make<PrefabVariantComponent>([](auto& look) { look.Variant = "winter"; })});
  // The shield gets no position, so the client has to find its place itself.
  server.Share(Shield,
               {group, Make<TeamComponent>([](auto& team) { team.Team = 1; }), Make<DeployedObjectComponent>()});
  server.Share(Drone, {Make<OwnerReferenceComponent>([&](auto& owner) {
                         owner.OwnerEntity = std::make_shared<ServerEntity>(vehicle.Id());  // only the id is sent
                       }),
                       Make<CompanionSettings>([](auto& settings) {
                         settings.Offset = {0, 4, 0};
                         settings.PullGain = 400;
                         settings.MaxPullForce = 4000;
                       })});
  // This entity and the next two carry names that the client does not know. Nothing below reads
  // them, but an error that they raise would still show up in the check of ShareAgain.
  server.Share(Unknown, {Make<PrefabKeyComponent>([](auto& key) { key.Key = "nothing of this map"; }),
                         Make<ModelKeyComponent>([](auto& model) { model.Key = "Textures/Grass.png"; })});
  // The group uses the entity's own id, so these parts do not join the player's vehicle.
  server.Share(UnknownVehicle, {std::make_shared<VehicleGroupComponent>(UnknownVehicle),
                                Make<VehiclePartsComponent>([](auto& parts) { parts.Body = parts.Hull = "newer"; })});
  server.Share(UnknownMark, {group, Make<MarkLookComponent>(), Make<AssetRequestComponent>([](auto& request) {
                               request.Reference = std::make_shared<AssetReference>("newer");
                             })});

  // The charge belongs to the vehicle, named by id only. It starts at 1 and a use costs 0.5, so
  // the module is expected to be available without waiting.
  server.Share(
      Module,
      {group, Make<NeedsGroundAhead>(), Make<DeployProgress>(), Make<ActivationDelay>(),
       Make<WeaponCharge>([](auto& charge) { charge.Value = 1; }),
       Make<ModuleChargeRate>([](auto& rate) { rate.Rate = 0.1f; }),
       Make<ModuleChargeCost>([](auto& cost) { cost.Cost = 0.5f; }),
       Make<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = std::make_shared<ServerEntity>(vehicle.Id()); })});

  // Starts from the components of an ordinary turret. The group goes to the front, so that it
  // precedes the parts that belong to the vehicle, and the charge components are appended.
  std::vector<ComponentPointer> gun = VehicleKinds::MediumTurret();
  gun.insert(gun.begin(), group);
  gun.push_back(Make<WeaponKindComponent>([](auto& kind) { kind.Kind = 1; }));
  gun.push_back(Make<WeaponPartsComponent>([](auto& parts) { parts.Turret = "PracticeTurret"; }));
  // The pool gets a maximum but no starting value. Filled from empty at 0.5 a second, it holds
  // about 0.55 after 1.1 seconds, less than the cost of 0.8, and passes that cost after 1.6
  // seconds. The two checks of isReady lie on either side of that moment.
  gun.push_back(Make<ChargePool>([](auto& store) { store.Max = 1; }));
  gun.push_back(Make<PoolRegeneration>([](auto& store) { store.Rate = 0.5f; }));
  gun.push_back(Make<ModuleChargeCost>([](auto& cost) { cost.Cost = 0.8f; }));
  server.Share(SecondGun, gun);

  run.Run(1);
  EXPECT_TRUE(Known(Box).HasComponentOf<CanopyComponent>()) << "a fall speed of 0 is replaced by the default";
  // Adds up the spin rates of all drop settings in the engine. A sum also reveals settings that
  // exist twice, which the last line of the test uses after the change of battle.
  const auto configured = [] {
    float sum = 0;
    for (auto& kind : IEngine::NodesOfType<NodeWith<BoxDropSettings>>()) sum += kind.Its->SpinRate;
    return sum;
  };
  EXPECT_EQ(configured(), 20) << "only the usual boxes of the battle spin";
  EXPECT_EQ(RootOf(Mine).Name(), "mine_winter (copy)") << "the variant is the last component that arrives";
  // The mine was shared 4 above the start but is expected at height 0, so this also proves that it
  // was set down on the ground.
  EXPECT_LT(Vector3::Distance(RootOf(Mine).Position(), start + Vector3(0, 0, 40)), 0.1f);
  // The shield must stand 7.3 ahead of the vehicle, a distance that comes from the client's own
  // placement.
  EXPECT_LT(Vector3::Distance(RootOf(Shield).Position(), start + Vector3(0, 0, 7.3f)), 0.1f);
  RootOf(Shield).GetComponent<GroundObject>()->PlayEffectAt(RootOf(Shield).Position() + Vector3(1, 1.5f, -0.2f), true);
  run.Look("battle-shield", 0.1f);
  auto isReady = [] { return Known(SecondGun).GetComponentOf<MountedObjectComponent>().Instance->ActiveSelf(); };
  EXPECT_FALSE(isReady());
  run.Run(5);
  EXPECT_TRUE(isReady()) << "the light shows that the gun is charged";
  // The drone was given an offset of 4 upwards. It is pulled there by a force, so the check allows
  // a distance of 2 instead of 0.1.
  EXPECT_LT(Vector3::Distance(RootOf(Drone).Position(), start + Vector3(0, 4, 0)), 2);
  EXPECT_TRUE(Known(Box).HasComponentOf<BoxWaitingMarker>());

  EXPECT_TRUE(Known(SecondGun).GetComponentOf<SceneObjectComponent>().GameObject->ActiveInHierarchy());
  EXPECT_TRUE(Known(Module).HasComponentOf<AvailableMarker>());
  EXPECT_TRUE(vehicle.HasComponentOf<ChargeFullMarker>());
  for (KeyCode key : {KeyCode::F, KeyCode::Space}) {  // F starts the module, Space holds it
    Press(key);
    run.Run(0.2f);
    Release(key);
  }
  // One more frame lets the client notice that Space was released before the state is checked.
  run.Frame();
  EXPECT_TRUE(Known(Module).HasComponentOf<IdleState>()) << "the module can be used again";

  // W is not released again, so the vehicle keeps driving. The box lies 20 straight ahead and
  // loses its waiting marker on the way.
  Press(KeyCode::W);
  EXPECT_TRUE(run.Until([] { return !Known(Box).HasComponentOf<BoxWaitingMarker>(); }, 300));
  server.Unshare(Drone);
  // The reference is taken after Unshare but before the next run, while the client still has the
  // entity. It turns false once the object is destroyed.
  Ref<GameObject> drone = RootOf(Drone).GetGameObject();
  run.Run(0.1f);
  EXPECT_FALSE(drone);

  // The drone is left out because the server no longer shares it.
  for (EntityId id : {Box, Mine, Shield, Module, SecondGun}) {
    ASSERT_NO_FATAL_FAILURE(ShareAgain(run, server, server.Get(id)));
  }

  machine.Now += PracticeRules().Length;  // the battle ends while the other objects still exist
  run.Frame();
  // Waits for the old vehicle to go before waiting for a new one. Without this step the vehicle of
  // the finished battle would satisfy the next line at once.
  EXPECT_TRUE(run.Until([] { return IEngine::Select<test::DrivingNode>().empty(); }));
  EXPECT_TRUE(run.Until([] { return IEngine::Select<test::DrivingNode>().size() == 1; })) << "the next battle begins";
  EXPECT_EQ(configured(), 20) << "the settings of the first battle were removed";
}

TEST(BattleObjectsRoad, MineCanExplodeWhileItsOwnerLeaves) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  // Relies on the practice server giving the next id to a vehicle of the same team. The check for
  // FriendlyContactMarker fails if that changes.
  const EntityId friendly = test::EnterBattle(run).Id() + 1;
  ServerClient& server = machine.Server.Player().Client;
  server.Share(Mine, {Make<PrefabKeyComponent>([](auto& key) { key.Key = PrefabKeys::Mine; }),
                      Make<ObjectRadiusComponent>([](auto& area) { area.Radius = 2; }), Make<ObjectPositionComponent>(),
                      Make<ContactLinkComponent>([&](auto& owner) { owner.Entity = server.Get(friendly).Share(); })});
  run.Run(0.5f);
  EXPECT_TRUE(Known(Mine).HasComponentOf<FriendlyContactMarker>());
  // The order is the point here: the mine is destroyed first, and the vehicle that it links to
  // disappears half a second later.
  server.Add(server.Get(Mine), Make<DestroyedComponent>());
  run.Run(0.5f);
  server.Unshare(friendly);
  run.Run(0.2f);
  EXPECT_FALSE(ErrorReporter::Shown());
}
