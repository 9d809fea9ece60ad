// How a vehicle comes together, dies and comes back.

#include <gtest/gtest.h>

#include "battle/teams/relation_marker.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/contacts/zone_exit.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret_detach.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/muzzle_points.h"
#include "battle/world/entity_link.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

// Writes down the exits of vehicles that have drive input, which its node demands; other vehicles
// are passed over. The list is static for lack of an instance to ask and has to be cleared before
// use.
struct ExitSystem : EntityLookup {
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  ExitSystem() { On<&ExitSystem::Count>(); }
  void Count(ZoneExitEvent& event, OwnNode&) { Exits.push_back(event.Value); }
  static inline std::vector<std::int64_t> Exits;
};

// The layers of the four kinds of parts and whether the main collider is on, in one value, so that
// a single comparison covers a whole state.
struct Layers {
  int Main, Named, Ground, Zone;
  bool IsMainEnabled;
  bool operator==(const Layers&) const = default;
};
// Takes the first of the named parts and the first of the grouped ones to stand for the rest, so
// each list needs at least one entry.
Layers LayersOf(const BattleVehicle& vehicle) {
  auto& colliders = vehicle.Vehicle->GetComponentOf<BodyCollidersComponent>();
  return {colliders.MainPartCollider->GetGameObject()->Layer, colliders.NamedPartObjects[0]->Layer,
          colliders.GroupParts[0]->GetGameObject()->Layer, colliders.SecondPartCollider->GetGameObject()->Layer,
          colliders.MainPartCollider->Enabled};
}
// Lets a failed comparison print the five values in the order in which the tests write them.
std::ostream& operator<<(std::ostream& out, const Layers& l) {
  return out << l.Main << ' ' << l.Named << ' ' << l.Ground << ' ' << l.Zone << ' ' << l.IsMainEnabled;
}

}  // namespace

TEST(VehicleAssembly, JoinsBodyModelAndTurret) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.Position = {5, 0, 7}, .Heading = 90});
  const Rigidbody& body = vehicle.Body();
  EXPECT_EQ(body.Mass(), 2000);
  EXPECT_EQ(body.CenterOfMass(), Vector3(0, 0.8f, 0));
  // 2000 / 12 is 166.67; times 1.6² + 5² = 27.56 this gives about 4593. The next one takes width
  // and length, 9 + 25 = 34, and gives about 5667.
  EXPECT_NEAR(body.InertiaTensor().X, 2000 / 12.0f * (1.6f * 1.6f + 25), 0.01f);  // of a box 3 x 1.6 x 5
  EXPECT_NEAR(body.InertiaTensor().Y, 2000 / 12.0f * (9 + 25), 0.01f);
  EXPECT_NEAR((vehicle.Position() - Vector3(5, 0, 7)).Magnitude(), 0, 0.01f);

  Ref<GameObject> root = vehicle.Vehicle->GetComponentOf<CombinedPartsComponent>().Root;
  // The turret hangs below the body and the body below the root: moving the body takes the turret
  // along, and destroying the root removes both.
  EXPECT_TRUE(vehicle.Turret()->GetTransform()->IsChildOf(body.GetTransform()));
  EXPECT_TRUE(body.GetTransform()->IsChildOf(root->GetTransform()));
  EXPECT_TRUE(root->ActiveInHierarchy() && vehicle.Turret()->ActiveInHierarchy());
  EXPECT_EQ(vehicle.Turret()->GetTransform()->Position(), Vector3(5, 1.6f, 7));
  // The muzzle is 3 ahead of the turret and 0.3 above it. With a heading of 90 degrees, ahead is
  // along X, hence 5 + 3 = 8 while Z stays 7.
  EXPECT_EQ(vehicle.Weapon->GetComponentOf<MuzzlePoints>().Current()->Position(), Vector3(8, 1.9f, 7));
  EXPECT_EQ(body.GetComponent<EntityLink>()->Entity.get(), vehicle.Vehicle);

  auto& tracks = vehicle.Vehicle->GetComponentOf<TracksComponent>();
  for (int i = 0; i < 5; ++i) {
    // The rays go from front to back, at 2, 1, 0, -1 and -2 along the hull. These are local
    // places, so the heading does not change them.
    EXPECT_EQ(tracks.Left.Rays[i].LocalOrigin, Vector3(-1.2f, 1, 2.0f - i));
    EXPECT_EQ(tracks.Right.Rays[i].LocalOrigin, Vector3(1.2f, 1, 2.0f - i));
  }

  world.Engine().DeleteEntity(*vehicle.Vehicle);
  world.Frame();
  // A reference to a destroyed object reads as false. Deleting the entity must take the whole
  // model with it.
  EXPECT_FALSE(root);
}

TEST(VehicleAssembly, AGhostIsSolidOnceItHasLeftTheOthers) {
  BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<ExitSystem>(); });
  world.LevelGround();
  // Stands 1 aside and 2 ahead of the place where the ghost appears, so two hulls of 3 x 5
  // overlap.
  BattleVehicle other = world.Add({.Position = {1, 0, 2}});
  EXPECT_EQ(LayersOf(other), (Layers{20, 18, 15, 17, true}));
  ExitSystem::Exits.clear();
  BattleVehicle own = world.Add({.IsOwn = true, .IsGhost = true});
  // Compared with the solid vehicle above, the named parts and the zone are on other layers and
  // the main collider is off.
  EXPECT_EQ(LayersOf(own), (Layers{20, 24, 15, 2, false}));
  world.Run(2);
  EXPECT_TRUE(ExitSystem::Exits.empty()) << "it stands inside another one";
  // Solid bodies that overlap so far would be pushed apart; both have to stay where they are.
  EXPECT_LT(own.Position().Magnitude(), 0.05f);
  EXPECT_LT((other.Position() - Vector3(1, 0, 2)).Magnitude(), 0.05f);

  // Moves the other one away instead of driving the ghost, which ends the overlap at a known
  // moment.
  other.Body().SetPosition({20, 0, 2});
  world.Run(1);
  EXPECT_EQ(ExitSystem::Exits, std::vector<std::int64_t>{1}) << "once for each revision";
  // Leaving the zone only reports the exit; the vehicle is a ghost until this component goes. The
  // layers follow at once, without a frame.
  own.Vehicle->RemoveComponentOf<GhostComponent>();
  EXPECT_EQ(LayersOf(own), (Layers{20, 18, 15, 2, true}));
  EXPECT_FALSE(own.Vehicle->HasComponentOf<TriggerBodyComponent>());
  // Two boxes 3 wide touch at a distance of 3, so at 2.95 they overlap by 0.05. If boxes collided
  // instead of hulls, the vehicle would be moved.
  other.Body().SetPosition({2.95f, 0, 0});  // bounds overlap, hulls do not
  Vector3 place = own.Position();
  world.Run(1);
  EXPECT_LT((own.Position() - place).Magnitude(), 0.01f);
}

TEST(VehicleAssembly, ADestroyedVehicleLosesItsTurretUntilItIsRepaired) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  BattleVehicle enemy = world.Add({.Position = {30, 0, 0}, .Side = 2});
  Ref<Behaviour> turret = vehicle.Vehicle->GetComponentOf<AttachedPartComponent>().Part;
  // Kept from before the turret flies off, as its parent is no longer the mount afterwards.
  Ref<Transform> mount = turret->GetTransform()->Parent();

  for (const BattleVehicle& dying : {vehicle, enemy}) {
    // Both die in the same way, so that the only difference between them is who controls them.
    dying.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
    dying.Vehicle->AddComponentOf<DestroyedComponent>();
  }
  EXPECT_EQ(LayersOf(vehicle), (Layers{2, 2, 15, 2, false}));
  // The destruction throws the hull upwards at once, before any frame has run.
  EXPECT_GT(vehicle.Body().Velocity().Y, 0.9f);
  EXPECT_TRUE(vehicle.Vehicle->HasComponentOf<TurretDetachedComponent>());
  EXPECT_FALSE(enemy.Vehicle->HasComponentOf<TurretDetachedComponent>()) << "its driver tells how it flies";
  float highest = 0;
  for (int frame = 0; frame < 120; ++frame) {
    world.Frame();
    highest = std::max(highest, turret->GetTransform()->Position().Y);
  }
  // The mount is at 1.6, so above 1.9 the turret has really been thrown and not just fallen off.
  EXPECT_GT(highest, 1.9f);
  EXPECT_LT(highest, 4);
  EXPECT_GT(turret->GetTransform()->Position().Y, -0.05f) << "it lies on the ground";

  TurretVelocityEvent flight;
  flight.Velocity = {0, 3, 0};
  // The turret of the other client's vehicle comes off with this event, again without a frame.
  world.Engine().ScheduleEvent(flight, *enemy.Vehicle);
  EXPECT_TRUE(enemy.Vehicle->HasComponentOf<TurretDetachedComponent>());

  vehicle.Vehicle->RemoveComponentOf<DestroyedComponent>();
  EXPECT_EQ(turret->GetTransform()->Parent(), mount);
  // Repair hangs the turret back on its old mount with no offset left from the flight.
  EXPECT_EQ(turret->GetTransform()->LocalPosition(), Vector3::Zero);
  EXPECT_FALSE(vehicle.Vehicle->HasComponentOf<TurretDetachedComponent>());
  enemy.Vehicle->RemoveComponentOf<DestroyedComponent>();
  // The zone returns to the layer of a living vehicle of another player; the player's own keeps
  // another one.
  EXPECT_EQ(LayersOf(enemy).Zone, 17) << "ghosts have to leave it again";
}

TEST(VehicleAssembly, MarksFriendAndFoe) {
  BattleWorld world;
  world.LevelGround();
  auto kindOf = [](const BattleVehicle& vehicle) {
    return int(vehicle.Vehicle->GetComponentOf<RelationMarkerComponent>().Kind);
  };
  BattleVehicle first = world.Add({.Position = {-20, 0, 0}, .Side = 2});
  EXPECT_EQ(kindOf(first), 0) << "nobody's foe yet";
  BattleVehicle own = world.Add({.IsOwn = true});
  // Asks the first vehicle again, because its mark has to change when the player arrives after it.
  EXPECT_EQ(kindOf(first), 1) << "the person joins a battle that runs";
  EXPECT_EQ(kindOf(own), 2);
  EXPECT_EQ(kindOf(world.Add({.Position = {20, 0, 0}, .Side = 1})), 2);
  EXPECT_EQ(kindOf(world.Add({.Position = {40, 0, 0}, .Side = 2})), 1);
}

TEST(VehicleColliders, AreFoundByNameInAnyLetterCase) {
  Runtime runtime;
  Ref<GameObject> root = GameObject::Create("Tank");
  Ref<GameObject> bounds = root->Child("Hidden")->Child("BOUNDS");
  bounds->AddComponent<BoxCollider>()->Center = {0, 1, 0};
  root->GetTransform()->SetPosition({5, 0, 0});
  // The search has to find inactive children too, here two levels down and in capitals.
  bounds->SetActive(false);
  // The collider's own centre of (0, 1, 0) is moved by the root's (5, 0, 0), so the result is in
  // world space.
  EXPECT_EQ(VehicleColliders::BoundsCentre(root), Vector3(5, 1, 0));
  // The search begins with the root itself and not with its children.
  EXPECT_EQ(VehicleColliders::FindChild(root, "tank"), root);
  // A missing part is an exception and not a null collider, so callers need not test the result.
  EXPECT_THROW(VehicleColliders::PartCollider(root, 2), ChildNotFoundException);
}
