/*
 * Plays battles against a practice server in the same process and checks what guns, modules,
 * crates and map objects do to vehicles. A test first mounts its equipment, then calls Enter,
 * holds an opponent at a chosen place, presses keys and waits for an effect. Health is read from
 * the server but positions from the game's own physics, so a loss of health shows that a hit has
 * made the whole way from key to server. Mounting belongs before Enter, and the vehicle ids are
 * valid only after it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "app/battle_run.h"
#include "battle/teams/team_relations.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/hits/vehicle_blast.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/targeting/target_watch.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/objects/ground_object.h"
#include "battle/world/objects/ready_light.h"
#include "framework/system.h"
#include "fx/vehicle_model/badge_effects.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "model/vehicle/companion.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/slot_state.h"
#include "net/movement/movement_packet.h"
#include "platform/graphics/light.h"
#include "platform/graphics/material.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/renderer.h"
#include "platform/machine/testing.h"
#include "practice/battle/practice_modules.h"
#include "practice/practice_items.h"

namespace game {
namespace {

/// Gives tests access to the battle on the server.
class TestedBattle : public BattleTopic {
 public:
  // Each new battle replaces Latest and nothing resets it, so it may be used only while the battle
  // that set it exists.
  explicit TestedBattle(PracticeBattle& battle) : BattleTopic(battle) { Latest = &battle; }
  static inline PracticeBattle* Latest = nullptr;
};
// Nothing else here constructs the topic, so Latest would stay null without this registration.
BATTLE_TOPIC(999, TestedBattle);

/// Tests the items of the market that have an effect in battles.
class ArsenalRoad : public testing::Test {
 protected:
  ArsenalRoad() {
    // The stock belongs to the signed-in player, so no test may start earlier. GoogleTest does not
    // allow ASSERT macros in a constructor, hence EXPECT.
    EXPECT_TRUE(run.Until([&] { return test::GameRun::IsConnected() && Player().IsSignedIn(); }));
  }

  PracticePlayer& Player() const { return machine.Server.Player(); }
  ServerClient& Server() const { return Player().Client; }
  PracticeStock& Stock() const { return PracticeStock::Of(Player()); }

  void MountGun(EntityId gun) {
    // The standard weapon carries the marker from the start, so there is nothing to give or to
    // move.
    if (gun == PracticeStock::Weapon) return;
    Stock().Give(gun, 1);
    // The marker moves from the standard weapon to the new gun, so that only one of the two has
    // it. The gun must be given first, because Owned is dereferenced here.
    Server().Remove<FlaggedMarker>(*Stock().Owned(PracticeStock::Weapon));
    Server().Add(*Stock().Owned(gun), std::make_shared<FlaggedMarker>());
  }
  /// Mounts the module in the last slot of the weapon or hull. That slot is locked before level 2.
  void MountModule(EntityId module) {
    if (!Stock().Owned(module)) Stock().Give(module, 1);
    // A module for the weapon goes to the slot entity 302 and any other to 305.
    const EntityId slot = PracticeItem::Find(module)->Slot == PracticeItem::Weapon ? 302 : 305;
    // The lock has to go before the mount. The event is then passed straight to the server's
    // handler, as if the game had sent it.
    Server().Remove<SlotLockComponent>(Server().Get(slot));
    SlotMountEvent mount;
    Server().OnEvent(mount, {Stock().Owned(module)->Share(), Server().Get(slot).Share()});
  }

  void Enter() {
    own = test::EnterBattle(run).Id();
    // The bots have the five ids after the player's: if own is 10, they are 11 to 15 and other is
    // 15.
    other = own + 5;
    // Without control the bots stay out of the test. Only other gets it back below; a test that
    // needs a second opponent restores it for that bot itself.
    for (EntityId bot = own + 1; bot <= other; ++bot) Server().Remove<ControlEnabledComponent>(Server().Get(bot));
    test::DriveElsewhere(run, Server(), other);
    Server().Add(Server().Get(other), std::make_shared<ControlEnabledComponent>());
  }
  static Vector3 PlaceOf(EntityId vehicle) {
    // This is the place in the game's physics, which can differ from what the server last heard.
    return EntityLookup::GetEntityById(vehicle).GetComponentOf<RigidbodyComponent>().Rigidbody->Position();
  }
  static PracticeFighter& FighterWith(EntityId vehicle) {
    // The result of the search is dereferenced unchecked, so the vehicle must belong to a fighter
    // of the latest battle.
    return *std::ranges::find(TestedBattle::Latest->Fighters(), vehicle, &PracticeFighter::VehicleId);
  }
  static float SpeedOf(EntityId vehicle) {
    return EntityLookup::GetEntityById(vehicle).GetComponentOf<RigidbodyComponent>().Rigidbody->Velocity().Magnitude();
  }
  float HealthOf(EntityId vehicle) const { return Server().Get(vehicle).GetComponentOf<HealthComponent>().Value; }
  void Place(EntityId vehicle, const Vector3& place) const {
    // Moves the vehicle by a movement message to the game, turned by 180 degrees to face the
    // player. The fighter's place on the server is not set here, so a test in which the server
    // picks the target also calls Appear.
    Server().Send(Make<MovementReceivedEvent>([&](auto& event) {
                    MovementState state;
                    state.Position = place;
                    state.Orientation = Quaternion::Euler(0, 180, 0);
                    event.Packet.State = state;
                  }),
                  {&Server().Get(vehicle)});
  }
  bool HoldOtherAt(const Vector3& fromOwn, float seconds, const std::function<bool()>& isOver) {
    // Sends the place again every 0.05 seconds, about 20 times a second, so that hits, gravity and
    // the player's own movement cannot change the distance. The offset is along the axes of the
    // world and does not turn with the player. A condition that is always false makes this a plain
    // hold for the full time.
    for (; seconds > 0 && !isOver(); seconds -= 0.05f) {
      Place(other, PlaceOf(own) + fromOwn);
      run.Run(0.05f);
    }
    // Asks once more, so an effect of the very last step still counts.
    return isOver();
  }
  template <class T>
  static IEntity* FindWith() {
    // Returns null if no entity has the component, and the first one if several have it.
    const auto& found = IEngine::NodesOfType<NodeWith<T>>();
    return found.empty() ? nullptr : found[0].Entity;
  }

  test::PracticeMachine machine;
  test::GameRun run{machine};
  EntityId own = 0, other = 0;
};

class EachGun : public ArsenalRoad, public testing::WithParamInterface<EntityId> {};

TEST_P(EachGun, GunDamagesTheVehicleThatItHits) {
  MountGun(GetParam());
  Enter();
  const Vector3 ahead(0, 0.8f, 12);
  // Gives the vehicle a second to settle in its place before the health is noted and the first
  // shot is fired.
  HoldOtherAt(ahead, 1, [] { return false; });
  const float before = HealthOf(other);
  Press(KeyCode::Space);
  // Ends at the first loss of health, so fast guns finish early and slow ones have up to 5
  // seconds. The key stays down, as some guns need a held trigger.
  EXPECT_TRUE(HoldOtherAt(ahead, 5, [&] { return HealthOf(other) < before; }));
  EXPECT_LT(SpeedOf(other), 4) << "the hit does not throw the vehicle over";
  HoldOtherAt(ahead, 0.3f, [] { return false; });
  run.Look(FormatText("gun-{0}", PracticeStock::ModelOf(GetParam())), 0.05f);
  Release(KeyCode::Space);
}
// The seeker gun is not in this list because it fires on release, while this test holds the
// trigger; it has its own test below. The model names become test names, so they must be unique
// and consist of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Arsenal, EachGun,
                         testing::Values(PracticeStock::Weapon, PracticeStock::HeavyGun, PracticeStock::PelletGun,
                                         PracticeStock::SprayGun, PracticeStock::ArcGun, PracticeStock::LauncherGun,
                                         PracticeStock::SurgeGun, PracticeStock::RepeaterGun, PracticeStock::RocketGun),
                         [](const auto& gun) { return PracticeStock::ModelOf(gun.param); });

TEST_F(ArsenalRoad, ExplosionLightsNearbyObjects) {
  Enter();
  const Vector3 ahead(0, 0.8f, 12);
  HoldOtherAt(ahead, 1, [] { return false; });
  // With one point of health left, the next hit destroys the vehicle and sets off the explosion.
  Server().Change<HealthComponent>(Server().Get(other), [](auto& health) { health.Value = 1; });
  // Gives the strongest intensity among the lights named Glow, or 0 if there are none, so it works
  // both during the explosion and after it.
  const auto glow = [] {
    float brightest = 0;
    for (const auto& light : Object::FindObjectsOfType<Light>()) {
      if (light->GetGameObject()->Name() == "Glow") brightest = std::max(brightest, light->Intensity);
    }
    return brightest;
  };
  Press(KeyCode::Space);
  EXPECT_TRUE(HoldOtherAt(ahead, 5, [&] { return glow() > 2; }));
  Release(KeyCode::Space);
  run.Look("explosion", 0.05f);
  const auto wave = GameObject::Find("ShockWave");
  ASSERT_TRUE(wave);
  // Reads the material anew at each call, so the same lambda shows the wave while it is strong and
  // after it has faded to 0.
  const auto strength = [&] { return wave->GetComponent<Renderer>()->Material()->GetFloat("Strength"); };
  EXPECT_GT(strength(), 0.1f);
  run.Run(1);
  EXPECT_EQ(strength(), 0);
  EXPECT_EQ(glow(), 0);
  run.Look("wreck", 1);
}

TEST_F(ArsenalRoad, FlamesAreVisibleAtAShortDistance) {
  MountGun(PracticeStock::SprayGun);
  Enter();
  const Vector3 ahead(0, 0.8f, 8.5f);  // 3 m in front of the muzzle
  HoldOtherAt(ahead, 1, [] { return false; });
  Press(KeyCode::Space);
  HoldOtherAt(ahead, 0.7f, [] { return false; });
  Release(KeyCode::Space);
  // Collects the highest alpha of the living particles. It stays 0 if there are none, so the test
  // also fails when the gun emits no flames.
  int brightest = 0;
  for (const auto& flames : GameObject::Find("Spray (copy)")->GetComponentsInChildren<ParticleSystem>()) {
    std::vector<Particle> particles(static_cast<std::size_t>(flames->ParticleCount()));
    flames->GetParticles(particles);
    for (const Particle& flame : particles) brightest = std::max<int>(brightest, flame.StartColor.A);
  }
  EXPECT_GT(brightest, 150);
}

TEST_F(ArsenalRoad, HeavyShotHurtsAVehicleBesideItsTarget) {
  MountGun(PracticeStock::HeavyGun);
  Enter();
  const EntityId neighbour = own + 4;
  const Vector3 ahead(0, 0.8f, 15);
  HoldOtherAt(ahead, 1, [] { return false; });
  // Enter took control from this bot, so it is given back here to make it a full opponent.
  Server().Add(Server().Get(neighbour), std::make_shared<ControlEnabledComponent>());
  // The target stands at (0, 15) and the neighbour at (5, 16), about 5.1 m apart and well off the
  // line of fire, so only the splash can reach it.
  EntityLookup::GetEntityById(neighbour).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition(PlaceOf(own) +
                                                                                                     Vector3(5, 0, 16));
  const float before = HealthOf(neighbour);
  Press(KeyCode::Space);
  EXPECT_TRUE(HoldOtherAt(ahead, 2, [&] { return HealthOf(neighbour) < before; }));
  Release(KeyCode::Space);
  run.Look("heavy-splash", 0.02f);
}

TEST_F(ArsenalRoad, ShotgunReloadsOnTimeWithASlowConnection) {
  MountGun(PracticeStock::PelletGun);
  Enter();
  // Set only after the battle has begun, so that entering it is not slowed down. The run below
  // lets the delay take effect before the shots are counted.
  Server().Faults.DelayPolls = 18;  // 0.3 seconds of delay
  run.Run(0.5f);
  const int before = ShotRecord::Current().Shots;
  Press(KeyCode::Space);
  run.Run(7);
  Release(KeyCode::Space);
  // Two shots are 0.6 seconds apart and a reload takes 2 seconds. The seventh shot would come at
  // 7.8 seconds, after the trigger is released.
  EXPECT_EQ(ShotRecord::Current().Shots - before, 6) << "shots after 0, 0.6, 2.6, 3.2, 5.2 and 5.8 seconds";
}

TEST_F(ArsenalRoad, SurgeGunChargesForEachShot) {
  MountGun(PracticeStock::SurgeGun);
  Enter();
  run.Run(3);
  const int before = ShotRecord::Current().Shots;
  // Returns all shots since the start of the count, not those of this press. The results 1, 1 and
  // 3 therefore mean one new shot, none and two.
  const auto shoot = [&](float seconds) {
    Press(KeyCode::Space);
    run.Run(seconds);
    Release(KeyCode::Space);
    run.Run(0.1f);
    return ShotRecord::Current().Shots - before;
  };
  EXPECT_EQ(shoot(0.05f), 1) << "a click fires one shot";
  EXPECT_EQ(shoot(1), 1) << "the gun is still charging";
  EXPECT_EQ(shoot(6), 3) << "the gun fires twice while the trigger is held";
}

TEST_F(ArsenalRoad, RepeaterReloadsAfterThreeShots) {
  MountGun(PracticeStock::RepeaterGun);
  Enter();
  run.Run(0.5f);
  const int before = ShotRecord::Current().Shots;
  // The totals add up here too: the click fires one shot, the second press the remaining two of
  // the magazine, and the third press three more after the reload.
  const auto shoot = [&](float seconds) {
    Press(KeyCode::Space);
    run.Run(seconds);
    Release(KeyCode::Space);
    run.Run(0.5f);
    return ShotRecord::Current().Shots - before;
  };
  EXPECT_EQ(shoot(0.05f), 1) << "a click fires one shot";
  EXPECT_EQ(shoot(2.5f), 3) << "the magazine is empty after three shots";
  // The time comes from the item itself, so the test follows a change of the gun's data.
  EXPECT_EQ(shoot(PracticeItem::Get(PracticeStock::RepeaterGun).Second), 6)
      << "the gun reloads while the trigger is held";
}

TEST_F(ArsenalRoad, SeekerGunHitsTheNearestEnemyAheadWhenItsTriggerIsReleased) {
  MountGun(PracticeStock::SeekerGun);
  Enter();
  // The target is 5 m to the side at a distance of 25 m, about 11 degrees off the aim, so a
  // straight shot would miss it.
  const Vector3 besideTheAim(5, 0.8f, 25);
  MovementState place;
  place.Position = PlaceOf(own) + besideTheAim;
  // Place informs only the game, so the server must be told where the vehicle is before it can
  // choose it.
  FighterWith(other).Appear(place);  // the server chooses the target
  HoldOtherAt(besideTheAim, 1, [] { return false; });
  const float before = HealthOf(other);
  Press(KeyCode::Space);
  // Must run its full second: holding the trigger alone may not hurt anyone.
  EXPECT_FALSE(HoldOtherAt(besideTheAim, 1, [&] { return HealthOf(other) < before; }));
  run.Look("seeker-held", 0.02f);
  Release(KeyCode::Space);
  EXPECT_TRUE(HoldOtherAt(besideTheAim, 0.5f, [&] { return HealthOf(other) < before; }));
  run.Look("seeker-fired", 0.02f);
  run.Run(1.5f);
  run.Look("seeker-loads", 0.02f);
}

TEST_F(ArsenalRoad, DamageOfTheArcGunDependsOnItsCharge) {
  MountGun(PracticeStock::ArcGun);
  Enter();
  const Vector3 ahead(0, 0.8f, 12);
  HoldOtherAt(ahead, 1, [] { return false; });
  // Returns the health lost during the given time while the target is held in place. The trigger
  // is pressed outside, so the calls measure successive parts of one long burst.
  const auto damage = [&](float seconds) {
    const float before = HealthOf(other);
    HoldOtherAt(ahead, seconds, [] { return false; });
    return before - HealthOf(other);
  };
  Press(KeyCode::Space);
  const float first = damage(1);
  // The result is not needed; this only drains the gun. The last measurement covers the second
  // that begins after 6.5 seconds of fire.
  damage(5.5f);
  const float last = damage(1);
  Release(KeyCode::Space);
  // Without this check a gun that has stopped completely would pass the comparison below.
  EXPECT_GT(last, 0);
  EXPECT_LT(last, first / 3);
}

TEST_F(ArsenalRoad, ShellsFollowTheTiltOfTheLauncher) {
  MountGun(PracticeStock::LauncherGun);
  Enter();
  // Holding R for a second raises the barrel before the shot, so the height of the shell shows
  // whether it follows the tilt.
  Press(KeyCode::R);
  run.Run(1);
  Release(KeyCode::R);
  Press(KeyCode::Space);
  run.Run(0.4f);
  Release(KeyCode::Space);
  const Ref<GameObject> shell = GameObject::Find("FlyingShell (copy)");
  ASSERT_TRUE(shell);
  EXPECT_GT(shell->GetTransform()->Position().Y, 4);
  run.Look("launcher-tilted", 0.02f);
  Tap(KeyCode::Tab);
  run.Run(0.1f);
  // Compares only the end, since the text before it holds the key in markup.
  EXPECT_TRUE(run.TextOf("Lines/hudKeysTilt").ends_with("</b> tilt the gun"));
  Tap(KeyCode::C);
  run.Run(0.1f);
  // The tilt is kept for the entity whose id is 100 above that of the vehicle. C must bring it
  // back to exactly 0.
  EXPECT_EQ(GunElevationState::TiltOf(EntityLookup::GetEntityById(own + 100)), 0);
}

TEST_F(ArsenalRoad, LauncherShellExplodesAtItsTarget) {
  MountGun(PracticeStock::LauncherGun);
  Enter();
  const Vector3 ahead(0, 0.8f, 45);
  HoldOtherAt(ahead, 1, [] { return false; });
  const float before = HealthOf(other);
  Press(KeyCode::Space);
  // The distance of 45 m is matched to these times: the shell must still be flying after 0.25
  // seconds and must have burst half a second later. A shorter distance would break the checks in
  // between.
  run.Run(0.25f);
  EXPECT_TRUE(GameObject::Find("FlyingShell (copy)"));
  run.Look("shell", 0.02f);
  Release(KeyCode::Space);
  EXPECT_EQ(HealthOf(other), before) << "the shell is still in the air";
  run.Run(0.5f);
  EXPECT_LT(HealthOf(other), before);
  EXPECT_FALSE(GameObject::Find("FlyingShell (copy)"));
  run.Look("shell-bursts", 0.02f);
}

TEST_F(ArsenalRoad, RocketHurtsAVehicleBesideTheWallThatItHits) {
  MountGun(PracticeStock::RocketGun);
  Enter();
  Rigidbody& body = *EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody;
  body.SetPosition({-20, 1, 40});
  // Turns the vehicle from the Z axis to the X axis. The offset below keeps to the axes of the
  // world, so it means 17 m ahead and 6 m to the side.
  body.SetRotation(Quaternion::Euler(0, 90, 0));
  const Vector3 besideTheShot(17, 0, -6);
  HoldOtherAt(besideTheShot, 1, [] { return false; });
  const float before = HealthOf(other);
  Tap(KeyCode::Space);
  EXPECT_TRUE(HoldOtherAt(besideTheShot, 1, [&] { return HealthOf(other) < before; }));
  // A tap fires a single rocket, so the loss can be compared exactly: a vehicle beside the impact
  // takes half of the full strength.
  EXPECT_EQ(before - HealthOf(other), PracticeItem::Get(PracticeStock::RocketGun).Strength / 2);
}

TEST_F(ArsenalRoad, MineDamagesAnEnemyButNotItsOwner) {
  MountModule(PracticeItem::Mine);
  Enter();
  run.Run(0.5f);
  IEntity* module = FindWith<MountedObjectComponent>();
  ASSERT_TRUE(module);
  // The model on the vehicle is active while the module is loaded and inactive after its use.
  const auto shines = [&] { return module->GetComponentOf<MountedObjectComponent>().Instance->ActiveSelf(); };
  EXPECT_TRUE(shines()) << "the mine is loaded";
  Tap(KeyCode::Alpha3);
  run.Run(1);
  EXPECT_FALSE(shines());
  IEntity* mine = FindWith<ContactLinkComponent>();
  ASSERT_TRUE(mine);
  // A copy of the position, which stays usable after the mine has exploded and its entity is gone.
  const Vector3 place = mine->GetComponentOf<SpawnedRootComponent>().Root->GetTransform()->Position();
  EXPECT_LT(place.Z, PlaceOf(own).Z - 4) << "the mine is behind the vehicle";
  run.Look("mine", 0.1f);
  // Reverses over the mine, which lies behind the vehicle, to show that its owner does not wake
  // it.
  Press(KeyCode::S);
  run.Run(2);
  Release(KeyCode::S);
  EXPECT_TRUE(FindWith<ContactLinkComponent>()) << "the mine does not explode below its owner";
  EXPECT_FALSE(mine->HasComponentOf<AlertStateA>());
  EXPECT_TRUE(run.Until(
      [&] {
        // About 6.7 m from the mine, near enough to alert it. The health is noted only after this
        // step, so the next one has to cause the damage.
        Place(other, place + Vector3(6, 0.8f, 3));
        return mine->HasComponentOf<AlertStateA>();
      },
      120));
  run.Run(0.5f);
  run.Look("mine-rises", 0.02f);
  const float before = HealthOf(other);
  EXPECT_TRUE(run.Until(
      [&] {
        // Right above the mine, where the vehicle must set it off.
        Place(other, place + Vector3(0, 0.8f, 0));
        return HealthOf(other) < before;
      },
      60));
  run.Run(0.1f);
  run.Look("mine-explodes", 0.01f);
  run.Run(2);
  EXPECT_FALSE(FindWith<ContactLinkComponent>());
}

TEST_F(ArsenalRoad, BlastDamagesNearbyVehicles) {
  MountModule(PracticeItem::Blast);
  Enter();
  const Vector3 beside(7, 0.8f, 0);
  HoldOtherAt(beside, 1, [] { return false; });
  const float before = HealthOf(other);
  for (int press = 0; press < 2; ++press) {  // twice before the server answers
    Press(KeyCode::Alpha3);
    // Runs bare frames without the server, so that the second press is made while the first is
    // still unanswered.
    run.Runtime().Frame(0.02f);
    Release(KeyCode::Alpha3);
    run.Runtime().Frame(0.02f);
  }
  EXPECT_TRUE(HoldOtherAt(beside, 1, [&] { return HealthOf(other) < before; }));
  run.Look("blast", 0.1f);
  // Damage of a second blast would add to that of the first, so the limit of 200 tells one blast
  // from two.
  EXPECT_GT(HealthOf(other), before - 200) << "only one blast damages the vehicle";
}

TEST_F(ArsenalRoad, PlayerSetsOffAMineWithAKey) {
  MountModule(PracticeItem::Mine);
  Enter();
  run.Run(0.5f);
  Tap(KeyCode::Alpha3);
  run.Run(1);
  // Counted from the player's vehicle, which has not moved since it laid the mine behind itself;
  // hence the negative Z.
  const Vector3 besideTheMine(5, 0.8f, -6);
  HoldOtherAt(besideTheMine, 0.5f, [] { return false; });
  const float before = HealthOf(other);
  Tap(KeyCode::F);
  EXPECT_TRUE(HoldOtherAt(besideTheMine, 0.5f, [&] { return HealthOf(other) < before; }));
  run.Look("mine-set-off", 0.02f);
  run.Run(2);
  EXPECT_FALSE(FindWith<ContactLinkComponent>());
}

TEST_F(ArsenalRoad, StrikeHitsEnemiesBehindWalls) {
  MountModule(PracticeItem::Strike);
  Enter();
  // Puts the player at a wall, with the target 14 m further along Z on its other side.
  EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition({-40, 0.2f, -7});
  const Vector3 behindTheWall(0, 0.8f, 14);
  HoldOtherAt(behindTheWall, 1, [] { return false; });
  const float before = HealthOf(other);
  Tap(KeyCode::Alpha3);
  EXPECT_TRUE(HoldOtherAt(behindTheWall, 1, [&] { return HealthOf(other) < before; }));
  run.Look("strike", 0.02f);
}

TEST_F(ArsenalRoad, JumpLiftsTheVehicle) {
  MountModule(PracticeItem::Jump);
  Enter();
  run.Run(1);
  const float ground = PlaceOf(own).Y;
  // Shared, because the handler that counts stays in the server after this test's local variables
  // are gone.
  const auto reports = std::make_shared<int>();  // of the flight
  // Wraps the server's handler. The former handler is copied into the lambda before the assignment
  // and still gets each event, so the server goes on working as before.
  Server().OnEvent = [reports, inner = Server().OnEvent](EcsEvent& event, const std::vector<EntityPointer>& targets) {
    // Counts the reports that carry a state with a height above 1.2. A packet without a state is
    // skipped, since there is nothing to read in it.
    if (auto* movement = dynamic_cast<MovementSendEvent*>(&event); movement && movement->Packet.State)
      *reports += movement->Packet.State->Position.Y > 1.2f;
    inner(event, targets);
  };
  Tap(KeyCode::Alpha2);
  EXPECT_TRUE(run.Until([&] { return PlaceOf(own).Y > ground + 1.5f; }, 60));
  run.Look("jump", 0.02f);
  run.Run(3);
  EXPECT_GE(*reports, 12) << "other players see the same jump";
  EXPECT_NEAR(PlaceOf(own).Y, ground, 0.1f);
  // The key is pressed again before the module is ready, so the vehicle has to stay on the ground.
  Tap(KeyCode::Alpha2);
  run.Run(0.5f);
  EXPECT_NEAR(PlaceOf(own).Y, ground, 0.1f) << "the module is still recharging";
}

TEST_F(ArsenalRoad, ModuleWorksAfterAServerHasIgnoredItsUse) {
  MountModule(PracticeItem::Jump);
  Enter();
  run.Run(1);
  const float ground = PlaceOf(own).Y;
  // Tells whether the vehicle rose by 1.5 m, then waits 3 seconds so that it is down again before
  // the next call.
  const auto jumps = [&] {
    Tap(KeyCode::Alpha2);
    const bool isUp = run.Until([&] { return PlaceOf(own).Y > ground + 1.5f; }, 60);
    run.Run(3);
    return isUp;
  };
  // The slot is found in the game by its jump settings and then fetched from the server by the
  // same id.
  ServerEntity& slot = Server().Get(FindWith<VerticalImpulseSettings>()->Id());
  Server().Add(slot, std::make_shared<SlotBlockedComponent>());  // arrives after the key was pressed
  // The game does not know of the block yet and jumps at once, while the server ignores the use.
  EXPECT_TRUE(jumps());
  Server().Remove<SlotBlockedComponent>(slot);
  run.Run(0.1f);
  // An accepted use would still be recharging after 3 seconds, as the test above shows. This jump
  // works only if the game does not hold on to the ignored use.
  EXPECT_TRUE(jumps());
}

TEST_F(ArsenalRoad, ShieldStopsShotsForAWhile) {
  MountModule(PracticeItem::Shield);
  Enter();
  run.Run(0.5f);
  Tap(KeyCode::Alpha2);
  run.Run(1);
  ASSERT_TRUE(FindWith<DeployedObjectComponent>());
  run.Look("shield", 0.1f);
  const float before = HealthOf(other);
  Press(KeyCode::Space);
  // The player fires for 3 seconds at a vehicle 15 m ahead, through its own shield. The hold must
  // run out without any damage.
  EXPECT_FALSE(HoldOtherAt({0, 0.8f, 15}, 3, [&] { return HealthOf(other) < before; })) << "the shield stops all shots";
  Release(KeyCode::Space);
  // By now about 16 seconds have passed since the use, and the shield must have gone by itself.
  run.Run(12);
  EXPECT_FALSE(FindWith<DeployedObjectComponent>());
}

TEST_F(ArsenalRoad, DroneFollowsItsOwner) {
  MountModule(PracticeItem::Drone);
  Enter();
  run.Run(0.5f);
  Tap(KeyCode::Alpha2);
  run.Run(4);
  IEntity* drone = FindWith<CompanionSettings>();
  ASSERT_TRUE(drone);
  const Vector3 place = drone->GetComponentOf<RigidbodyComponent>().Rigidbody->Position();
  EXPECT_LT(Vector3::Distance(place, PlaceOf(own)), 8);
  run.Look("drone", 0.1f);
  // Checked before an opponent comes near, so that the lock found later must be caused by the bot.
  EXPECT_FALSE(drone->HasComponentOf<TargetLock>());
  const EntityId bot = own + 4;
  const float before = HealthOf(bot);
  Server().Add(Server().Get(bot), std::make_shared<ControlEnabledComponent>());
  // Puts the bot about 21 m away and leaves it there. No key is pressed, so only the drone can
  // hurt it.
  EntityLookup::GetEntityById(bot).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition(PlaceOf(own) +
                                                                                               Vector3(15, 0, 15));
  EXPECT_TRUE(run.Until([&] { return HealthOf(bot) < before; }, 240));
  EXPECT_TRUE(drone->HasComponentOf<TargetLock>());
  run.Look("drone-shoots", 0.02f);
  run.Run(12);
  EXPECT_FALSE(FindWith<CompanionSettings>());
}

TEST_F(ArsenalRoad, ShotsDestroyTheDroneOfAnEnemy) {
  Enter();
  // The wall stands between the two vehicles, so the shots meet the drone and not its owner.
  EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition({-40, 0.2f, -18});
  const Vector3 behindTheWall(0, 0.8f, 24);
  HoldOtherAt(behindTheWall, 0.5f, [] { return false; });
  // Nobody presses keys for this opponent, so the module is used directly on the server in its
  // name.
  TestedBattle::Latest->Topic<PracticeModules>().Use(FighterWith(other), {.Item = PracticeItem::Drone});
  HoldOtherAt(behindTheWall, 2, [] { return false; });
  ASSERT_TRUE(FindWith<CompanionSettings>());
  run.Look("drone-of-an-enemy", 0.02f);
  Press(KeyCode::Space);
  EXPECT_TRUE(HoldOtherAt(behindTheWall, 4, [] { return !FindWith<CompanionSettings>(); }));
  Release(KeyCode::Space);
}

TEST_F(ArsenalRoad, SupplyCrateRepairsTheVehicleThatTakesIt) {
  Enter();
  ASSERT_TRUE(run.Until([] { return FindWith<BoxDropTimeComponent>(); }, 60 * 60));
  // Keeps the place of the crate from its announcement, to start the drive from there later.
  const Vector3 place = FindWith<BoxDropTimeComponent>()->GetComponentOf<BoxPositionComponent>().Position;
  run.Run(4);
  run.Look("crate", 0.1f);
  run.Run(6);
  // Lowers the health to 100, so that the repair to 500 can be seen.
  Server().Change<HealthComponent>(Server().Get(own), [](auto& health) { health.Value = 100; });
  // Puts the vehicle 12 m short of the crate along Z, the direction in which W drives it.
  EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition(
      {place.X, 1, place.Z - 12});
  Press(KeyCode::W);
  EXPECT_TRUE(run.Until([&] { return HealthOf(own) == 500; }, 300));
  Release(KeyCode::W);
  run.Run(0.3f);
  run.Look("supply", 0.1f);
}

TEST_F(ArsenalRoad, BarrelBurnsAVehicleThatTouchesIt) {
  Enter();
  run.Run(0.5f);
  const float before = HealthOf(own);
  Rigidbody& body = *EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody;
  // Puts the vehicle in front of a barrel of the map, so that reversing leads into it.
  body.SetPosition({37, 1, 16});
  run.Run(0.5f);
  run.Look("barrel", 0.1f);
  Press(KeyCode::S);
  EXPECT_TRUE(run.Until([&] { return HealthOf(own) < before; }, 300));
  Release(KeyCode::S);
  run.Look("barrel-burns", 0.02f);
}

TEST_F(ArsenalRoad, BadgeAppearsAboveAPlayerWithSeveralKills) {
  Enter();
  run.Run(0.5f);
  // Sets the badge on the server directly, which spares the test the kills that would earn it.
  Server().Add(Server().Get(own), Make<BadgeValueComponent>([](auto& badge) { badge.BadgeValue = 2; }));
  run.Run(1);
  EXPECT_TRUE(GameObject::Find("Badge effect"));
  run.Look("badge", 0.1f);
  // The effect must remove its object by itself once it has played.
  run.Run(5);
  EXPECT_FALSE(GameObject::Find("Badge effect"));
}

}  // namespace
}  // namespace game
