/*
 * Drives whole battles on a practice server to check that guns hit, report, push and survive
 * changes of their entities. The fixture waits until the player drives a vehicle, then takes
 * control from five bots and uses the last as a target. Tests arm vehicles from the shared weapon
 * table, hold the target in front of the player and let game time run in small steps. What the
 * client reports ends up in the maps of ShotDesk, while effects, sounds and components are read
 * from the client directly. Most changes need some game time before the client shows them, which
 * is why short runs follow them.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "app/autopilot/self_drive.h"
#include "app/battle_run.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "app/scenes/error_reporter.h"
#include "app/weapon_cases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/speed_ramp.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/barrels/recoil.h"
#include "battle/weapons/firing/body_pose_shot.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/hits/vehicle_blast.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/projectiles/projectile_state.h"
#include "battle/weapons/targeting/line_of_sight.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/companion.h"
#include "model/vehicle/weapon_state.h"
#include "net/movement/movement_packet.h"
#include "platform/audio/testing.h"
#include "platform/machine/testing.h"
#include "practice/practice_desk.h"

namespace game {
namespace {

/// Counts the hits that the player's client reports.
class ShotDesk : public PracticeDesk {
 public:
  // The desk made last, which is how the tests reach the one that belongs to their machine.
  static inline ShotDesk* Latest = nullptr;
  std::map<EntityId, int> Hits;   // by the id of the victim
  std::map<EntityId, int> Shots;  // by the id of the gun

  explicit ShotDesk(PracticePlayer& player) : PracticeDesk(player) {
    Latest = this;
    Answer<HitListEvent>([this](HitListEvent& event, const Targets&) { Count(event.Hits); });
    // Counts one shot for each direction event, under the first target, so the event must have at
    // least one.
    Answer<BarrelDirectionEvent>([this](auto&, const Targets& guns) { ++Shots[guns.front()->Id()]; });
    Answer<ProjectileHitListEvent>([this](ProjectileHitListEvent& event, const Targets&) { Count(event.Hits); });
  }

 private:
  // Adds one for each snapshot, so one event with three hits on a vehicle raises its count by
  // three.
  void Count(const std::vector<HitSnapshot>& hits) {
    for (const HitSnapshot& hit : hits) ++Hits[hit.Entity->Id()];
  }
};
PRACTICE_DESK(93, ShotDesk);

// Matches entities with a ProjectileState, which lets a test count the projectiles in flight.
struct FlyingNode : Node {
  Has<ProjectileState> State;
};

class WeaponsRoad : public testing::Test {
 protected:
  // Uses EXPECT because the fatal ASSERT macros cannot be used in a constructor. The ids can only
  // be read once the player's vehicle exists, so the waits come first.
  WeaponsRoad() {
    SelfDrive::PressesPlay() = true;
    EXPECT_TRUE(game.Until(&test::GameRun::IsConnected));
    EXPECT_TRUE(game.Until([] { return IEngine::Select<HudNodes::DrivingVehicle>().size() == 1; }));
    own = IEngine::NodesOfType<HudNodes::DrivingVehicle>()[0].Entity->Id();
    other = own + 5;
    for (EntityId bot : {own + 1, own + 2, own + 3, own + 4, other}) {
      Server().Remove<ControlEnabledComponent>(Server().Get(bot));
    }
    test::DriveElsewhere(game, Server(), other);
  }

  // Reads the client's body, not the position the server holds.
  static Vector3 PlaceOf(EntityId vehicle) {
    return EntityLookup::GetEntityById(vehicle).GetComponentOf<RigidbodyComponent>().Rigidbody->Position();
  }
  // Asks only whether a copy of the prefab exists, not whether it shows anything.
  static bool IsShown(std::string_view prefab) {
    return std::ranges::any_of(Object::FindObjectsOfType<Transform>(),
                               [&](auto& place) { return place->Name() == std::string(prefab) + " (copy)"; });
  }
  static bool WasHeard(std::string_view clip) {
    return std::ranges::any_of(platform::SoundCalls(), [&](auto& call) {
      return call.What == platform::SoundCall::Play && call.Source && call.Source->Clip &&
             call.Source->Clip->Name() == clip;
    });
  }

  /// Keeps the other vehicle in front of the player's vehicle until `isOver` returns true, or the time is up.
  bool HoldOther(float seconds, const std::function<bool()>& isOver) {
    // Asks isOver before each step and once more after the last, so a change in the final step
    // still counts. HoldOther(4, ...) takes about 80 steps of 0.05 s. With a function that returns
    // false it simply holds the target for the whole time.
    for (; seconds > 0; seconds -= 0.05f) {
      if (isOver()) return true;
      PlaceOther();
      game.Run(0.05f);
    }
    return isOver();
  }
  void PlaceOther() {
    Server().Send(Make<MovementReceivedEvent>([&](auto& event) {
                    MovementState state;
                    state.Position = PlaceOf(own) + Vector3(0, 0.8f, 15);  // on the ground, like the player's vehicle
                    state.Orientation = Quaternion::Euler(0, 180, 0);
                    event.Packet.State = state;
                  }),
                  {&Server().Get(other)});
  }
  /// Removes the vehicle, and shares it again with the given weapon.
  void Rejoin(EntityId vehicle, const test::WeaponCase& weapon) {
    // The parts are kept before the vehicle goes. The gun leaves before its vehicle and returns
    // after it, and the run in between lets the client see that both are gone. The final wait
    // makes sure the vehicle's parts are shown before a test goes on.
    const test::Parts parts = Server().Get(vehicle).Components();
    Server().Unshare(vehicle + 100);
    Server().Unshare(vehicle);
    game.Run(0.1f);
    Server().Share(vehicle, parts, "vehicle");
    Arm(vehicle, weapon);
    EXPECT_TRUE(game.Until([&] {
      return EntityLookup::HasEntity(vehicle) &&
             EntityLookup::GetEntityById(vehicle).HasComponentOf<PartsShownMarker>();
    }));
  }
  void Arm(EntityId vehicle, const test::WeaponCase& weapon) {
    const EntityId id = vehicle + 100;
    // After Rejoin() has removed the gun there is nothing to unshare, so the id is looked up
    // first.
    if (Server().Find(id)) Server().Unshare(id);
    test::Parts parts{std::make_shared<VehicleGroupComponent>(vehicle),
                      std::make_shared<PlayerGroupComponent>(vehicle - 100)};
    for (auto& part : VehicleKinds::MediumTurret()) parts.push_back(part);
    for (auto& part : weapon.Settings()) parts.push_back(part);
    // The owner is a new entity object that carries only the vehicle's id.
    parts.push_back(
        Make<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = std::make_shared<ServerEntity>(vehicle); }));
    parts.push_back(Make<WeaponKindComponent>([&](auto& kind) { kind.Kind = static_cast<std::uint8_t>(weapon.Kind); }));
    parts.push_back(Make<WeaponPartsComponent>([](auto& model) { model.Turret = "PracticeTurret"; }));
    Server().Share(id, parts, "weapon");
  }

  ServerClient& Server() const { return machine.Server.Player().Client; }

  // Must stay above game, which is built from it; members are built in the order of their
  // declaration and destroyed in reverse.
  test::PracticeMachine machine;
  test::GameRun game{machine};
  EntityId own = 0, other = 0;  // ids of the vehicles
};

TEST_F(WeaponsRoad, ServerGetsTheHitsOfEachKindOfWeapon) {
  auto& hits = ShotDesk::Latest->Hits;
  for (const test::WeaponCase& weapon : test::WeaponCases::All()) {
    SCOPED_TRACE(weapon.Kind);
    // Odd kinds change the gun on a vehicle that stays; even kinds bring in the vehicle again too.
    // So the table covers both ways to get a gun.
    weapon.Kind % 2 ? Arm(own, weapon) : Rejoin(own, weapon);
    HoldOther(1.5f, [] { return false; });
    hits.clear();
    platform::SoundCalls().clear();
    // A set keeps different values only, so its size tells whether the gauge really moved.
    std::set<float> gauge;
    Press(KeyCode::Space);
    // Returns false so that it can serve as the end condition of HoldOther() and still let the
    // right side of an or be checked.
    const auto watch = [&] {
      gauge.insert(IEngine::NodesOfType<HudNodes::Display>()[0].Panel->SegmentValue());
      return false;
    };
    EXPECT_TRUE(HoldOther(4, [&] { return watch() || hits[other] > 0; }));
    // Uses count() because reading with brackets would insert an entry for the player's vehicle.
    EXPECT_EQ(hits.count(own), 0u);
    EXPECT_TRUE(IsShown("MuzzleFlash") && IsShown("HitSparks"));
    EXPECT_TRUE(WasHeard("Shot"));
    // Goes on watching after the first hit, then again after the release, so both the falling and
    // the refilling gauge can add values.
    HoldOther(0.5f, watch);
    Release(KeyCode::Space);
    HoldOther(0.5f, watch);
    EXPECT_EQ(gauge.size() > 2, weapon.HasGauge);
  }
}

TEST_F(WeaponsRoad, WeaponsOfALatePlayerHaveTheirEffects) {
  for (const test::WeaponCase& weapon : test::WeaponCases::All()) {
    SCOPED_TRACE(weapon.Kind);
    Rejoin(other, weapon);
    HoldOther(1.5f, [] { return false; });
    platform::SoundCalls().clear();
    ServerEntity& gun = Server().Get(other + 100);
    // The other vehicle stands at +15 on Z, so the shot goes along -Z towards the player. The
    // slight tilt lowers it by 0.12 * 15 = 1.8 over that distance.
    Server().Send(Make<BarrelDirectionEvent>([](auto& shot) { shot.Direction = Vector3(0, -0.12f, -1).Normalized(); }),
                  {&gun});
    // For guns without a projectile the test reports the hit itself. For the others no hit is
    // sent, which lets the last check show that a shell alone moves nothing.
    if (!weapon.HasProjectile) {
      Server().Send(Make<HitListEvent>([&](auto& event) {
                      HitSnapshot hit;
                      hit.Entity = hit.Owner = Server().Get(own).Share();
                      hit.Point = {0, 0.8f, 0};
                      hit.Position = PlaceOf(own);
                      hit.Distance = 15;
                      hit.Direction = {0, 0, -1};
                      event.Hits = {hit};
                      event.Factor = 1;
                    }),
                    {&gun});
    }
    const Vector3 before = PlaceOf(own);
    // At speed 60 a shell has flown 6 of the 15 units by now, so it must still exist. After
    // another 0.4 s it would have covered 30, so it must have ended.
    game.Run(0.1f);
    EXPECT_TRUE(IsShown("MuzzleFlash"));
    EXPECT_TRUE(WasHeard("Shot"));
    EXPECT_EQ(IEngine::Select<FlyingNode>().size(), weapon.HasProjectile ? 1u : 0u);
    game.Run(0.4f);
    EXPECT_EQ(IEngine::Select<FlyingNode>().size(), 0u);
    // The hit points along -Z, so a push shows as a smaller Z; the margin of 0.01 ignores tiny
    // movements.
    EXPECT_EQ(PlaceOf(own).Z < before.Z - 0.01f, !weapon.HasProjectile)
        << "only hits that the server reports push the vehicle";
  }
}

TEST_F(WeaponsRoad, WeaponWorksWithAVehicleThatArrivesLater) {
  auto& hits = ShotDesk::Latest->Hits;
  for (const test::WeaponCase& weapon : test::WeaponCases::All()) {
    // First the gun is replaced while there is no vehicle, then the same gun stays and only the
    // vehicle is exchanged. In both rounds the gun is there before its vehicle.
    for (bool isArmedBefore : {true, false}) {
      SCOPED_TRACE(FormatText("kind {0}, {1}", weapon.Kind, isArmedBefore ? "a new gun" : "the same gun"));
      const test::Parts parts = Server().Get(own).Components();
      Server().Unshare(own);
      if (isArmedBefore) Arm(own, weapon);
      game.Run(0.3f);
      Server().Share(own, parts, "vehicle");
      game.Run(0.3f);
      HoldOther(1.5f, [] { return false; });
      const IEntity& gun = EntityLookup::GetEntityById(own + 100);
      const bool isOther = weapon.Kind == 4;
      // Both types can be bound here because AltRayTargeting is a kind of RayTargeting.
      const RayTargeting& rays = isOther ? gun.GetComponentOf<AltRayTargeting>() : gun.GetComponentOf<RayTargeting>();
      // Compares addresses: the filter must hold the entity that has just arrived. With the old
      // one, the rays could stop at the player's own vehicle.
      EXPECT_EQ(rays.Filter->Self.get(), &EntityLookup::GetEntityById(own)) << "the rays ignore the new vehicle";
      // In the table, Muzzle() gives AimSettings to kinds 4, 5, 8, 9 and 11; all of these but 4
      // must have an aim point.
      EXPECT_EQ(gun.HasComponentOf<AimPoint>(), gun.HasComponentOf<AimSettings>() && !isOther);
      hits.clear();
      Press(KeyCode::Space);
      EXPECT_TRUE(HoldOther(4, [&] { return hits[other] > 0; }));
      Release(KeyCode::Space);
      EXPECT_EQ(hits.count(own), 0u);
    }
  }
}

TEST_F(WeaponsRoad, WeaponSettingsCanBeReplacedWhileFiring) {
  // Takes a component away, lets the client run without it and puts the same object back. It
  // returns the result because ASSERT cannot leave the test from inside this lambda; the callers
  // wrap it in ASSERT_TRUE to stop at the first error.
  const auto renew = [&](EntityId id, const ClassInfo& type) {
    ServerEntity& entity = Server().Get(id);
    // Holds the component, so that it outlives its removal and can be added again.
    const auto part = entity.ShareComponent(type);
    Server().Remove(entity, type);
    game.Run(0.1f);
    Server().Add(entity, part);
    game.Run(0.1f);
    EXPECT_FALSE(ErrorReporter::Shown()) << type.Name;
    return !ErrorReporter::Shown();
  };
  // The key stays down during the exchanges, so the parts go missing while the vehicle is being
  // driven.
  Press(KeyCode::W);
  for (const ClassInfo* type :
       {&ClassOf<SpeedConfigComponent>(), &ClassOf<ChassisMassComponent>(), &ClassOf<SuspensionDampingComponent>(),
        &ClassOf<SpeedRampConfigComponent>(), &ClassOf<SpeedRampBaseComponent>()}) {
    ASSERT_TRUE(renew(own, *type));
  }
  const Vector3 before = PlaceOf(own);
  game.Run(1);
  EXPECT_GT(PlaceOf(own).Z, before.Z + 1) << "the vehicle still drives";
  Release(KeyCode::W);

  for (const test::WeaponCase& weapon : test::WeaponCases::All()) {
    SCOPED_TRACE(weapon.Kind);
    Arm(own, weapon);
    game.Run(0.3f);
    Press(KeyCode::Space);
    // This call makes new components only to learn their types; renew() exchanges the ones that
    // the gun already has.
    for (const auto& part : weapon.Settings()) ASSERT_TRUE(renew(own + 100, ClassOf(*part)));
    ASSERT_TRUE(renew(own + 100, ClassOf<WeaponKindComponent>()));
    Release(KeyCode::Space);

    const test::Parts held = Server().Get(own + 100).Components();  // includes the components that the client has added
    // Shares the gun again from its full list instead of calling Arm(), so the client must accept
    // a gun that already has the components it would add.
    Server().Unshare(own + 100);
    Server().Share(own + 100, held, "weapon");
    game.Run(0.3f);
    ASSERT_FALSE(ErrorReporter::Shown()) << "the weapon was shared again";
  }
}

TEST_F(WeaponsRoad, BlastOfAnotherPlayerIsSeenAndHeard) {
  const EntityId slot = other + 200;
  // Either report must set off the explosion. Both are sent empty, so the reaction cannot depend
  // on any hits in them.
  const std::shared_ptr<EcsEvent> reports[] = {std::make_shared<SplashResultEvent>(),
                                               std::make_shared<ProjectileHitListEvent>()};
  for (const auto& report : reports) {
    SCOPED_TRACE(ClassOf(*report).Name);
    // The vehicle group ties the slot to the other vehicle.
    Server().Share(slot, {std::make_shared<VehicleGroupComponent>(other), Make<BlastSettings>()}, "slot");
    game.Run(0.2f);
    platform::SoundCalls().clear();
    Server().Send(report, {&Server().Get(slot)});
    game.Run(0.1f);
    EXPECT_TRUE(IsShown("VehicleExplosion") && IsShown("HullSplinters"));
    EXPECT_TRUE(WasHeard("VehicleExplode"));
    Server().Unshare(slot);
    // Waits for the splinters to disappear, which also keeps them from satisfying the check of the
    // next round.
    game.Run(2.5f);
    EXPECT_FALSE(IsShown("HullSplinters"));
  }
}

TEST_F(WeaponsRoad, WeaponWithoutAPauseFiresOnceForEachPress) {
  const EntityId bot = own + 1;
  // The fixture took control from this bot, so it has to get it back before it can fire.
  Server().Add(Server().Get(bot), std::make_shared<ControlEnabledComponent>());
  game.Run(0.2f);
  EntityLookup::GetEntityById(bot).GetComponentOf<BotBrain>().Tree = nullptr;  // no more decisions: it keeps firing
  EntityLookup::GetEntityById(bot).GetComponentOf<BotCombat>().Fire = true;
  for (const int kind : {1, 6, 7, 8, 10}) {  // each has a trigger of its own
    SCOPED_TRACE(kind);
    for (const EntityId vehicle : {own, bot}) {
      Arm(vehicle, test::WeaponCases::All()[kind - 1]);
      ServerEntity& gun = Server().Get(vehicle + 100);
      Server().Remove<ShotCooldownSettings>(gun);
      // Kind 6 also waits before a shot; with the delay at 0 nothing but the trigger limits how
      // often it fires.
      if (gun.HasComponentOf<ShotDelay>()) Server().Change<ShotDelay>(gun, [](auto& delay) { delay.Seconds = 0; });
    }
    game.Run(1.5f);
    auto& shots = ShotDesk::Latest->Shots;
    // The bot may already have fired while the guns were settling, so counting starts afresh as
    // the player presses the key.
    shots.clear();
    Press(KeyCode::Space);
    game.Run(3);
    Release(KeyCode::Space);
    // The key is held for the whole 3 s, so one shot means that holding it does not fire again.
    EXPECT_EQ(shots[own + 100], 1);
    // Allows 2 to 9 shots: more than one proves that the bot presses again, and fewer than ten
    // that it does not fire at every step.
    EXPECT_TRUE(shots[bot + 100] > 1 && shots[bot + 100] < 10) << "a bot presses again: " << shots[bot + 100];
  }
}

TEST_F(WeaponsRoad, DroneWithoutASideDoesNotAimAtItsOwner) {
  const EntityId drone = other + 200;
  // The drone gets an owner but no group component, so nothing in this list says which side it is
  // on.
  Server().Share(
      drone,
      {Make<OwnerReferenceComponent>([&](auto& follows) { follows.OwnerEntity = Server().Get(own).Share(); }),
       Make<BodyPoseShotSettings>([](auto& gun) { gun.Range = 50; }),
       Make<AutoTargetingSettings>([](auto& search) { search.Period = 0.5f; }),
       Make<CompanionSettings>(
           [](auto& flight) { flight.Offset = {0, 3.5f, 0}, flight.PullGain = 400, flight.MaxPullForce = 4000; })},
      "drone");
  // Keeps a possible target about 15 units from the owner, within the range of 50, for several
  // search periods of 0.5 s.
  HoldOther(2, [] { return false; });
  const auto* aim = EntityLookup::GetEntityById(drone).TryGetComponentOf<CompanionTargetComponent>();
  // Stops the test when there is no target, because the next line reads through the pointer.
  ASSERT_TRUE(aim);
  EXPECT_NE(aim->Target->Id(), own);
}

TEST_F(WeaponsRoad, GunOfAnotherPlayerKeepsItsAimPointOnANewVehicle) {
  // Index 8 is kind 9, a projectile gun with aim settings.
  Rejoin(other, test::WeaponCases::All()[8]);
  Server().Add(Server().Get(other + 100), Make<PublishedAimPoint>());
  game.Run(0.3f);
  const test::Parts parts = Server().Get(other).Components();
  // Only the vehicle goes; its gun stays on the server and has to work with the vehicle's
  // successor.
  Server().Unshare(other);
  game.Run(0.3f);
  Server().Share(other, parts, "vehicle");
  game.Run(0.5f);
  // Looks at both sides: the client must keep the component and must not have had it removed on
  // the server.
  EXPECT_TRUE(EntityLookup::GetEntityById(other + 100).HasComponentOf<PublishedAimPoint>());
  EXPECT_TRUE(Server().Get(other + 100).HasComponentOf<PublishedAimPoint>());
}

}  // namespace
}  // namespace game
