/*
 * Checks that guns show their effects and play their sounds, both for the player who fires and for
 * one who meets a gun that is already firing. Weapons() lists the names that each turret must show
 * and play, GunOf() turns such an entry into server components, and the helpers search the
 * client's scene and the record of sound calls for the names. The first test strikes each name off
 * once it has appeared and expects empty sets at the end. The second shares a vehicle and its gun
 * in several states and compares what is present with the same sets.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "app/battle_run.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/targeting/line_of_sight.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/make.h"
#include "framework/system.h"
#include "fx/beams/camera_facing_quad.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "net/movement/movement_packet.h"
#include "platform/audio/testing.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/particles.h"
#include "platform/machine/testing.h"
#include "practice/practice_player.h"

namespace game {
namespace {

using Parts = std::vector<std::shared_ptr<IComponent>>;

struct WeaponCase {
  const char* Turret;
  int Kind;
  Parts Settings;
  // Names of effects and clips. The first test erases those it has found, so what is left names
  // the failures; the second only looks names up.
  std::set<std::string> Seen, Heard;
};
// Each call builds a new list, so erasing names from one does not affect the next. Within one
// list, entries hold the same component objects: charge, for example, is in the spray, arc and
// launcher entries.
std::vector<WeaponCase> Weapons() {
  auto aim = Make<AimSettings>([](auto& muzzle) { muzzle.Range = 200, muzzle.MaxUp = muzzle.MaxDown = 6; });
  auto cone = Make<ConeAimSettings>([](auto& all) { all.Range = 50, all.MaxUp = all.MaxDown = all.HalfWidth = 8; });
  auto charge = Make<WeaponCharge>([](auto& full) { full.Value = 1; });
  auto rates = Make<StreamChargeRates>([](auto& each) { each.FillRate = 0.2f, each.DrainRate = 0.3f; });
  auto shell = Make<ProjectileSettings>([](auto& flight) { flight.StandOff = 0.5f, flight.Speed = 60; });
  return {
      {"SprayTurret",
       2,
       {cone, charge, rates, Make<ConeFanSettings>([](auto& fan) { fan.RaysPerDegree = 1; })},
       {"WeaponFlash", "Flames", "Spray"},
       {"SpinUp", "Spin", "Hiss"}},
      {"ArcTurret",
       4,
       {aim, charge, rates, Make<LineOfSightSettings>(),
        Make<RayFanSettings>([](auto& fan) { fan.Angle = 6, fan.Count = 4, fan.Rows = 4; }),
        Make<TargetSelectionSettings>([](auto& choice) { choice.Interval = 0.5f; })},
       {"WeaponArc", "ArcOnTarget", "ArcAim"},
       {"WeaponRests", "WeaponFires", "ArcOnTarget"}},
      {"PelletTurret",
       5,
       {aim, Make<SpreadPattern>(
                 [](auto& spread) { spread.SpreadX = spread.SpreadY = 3, spread.Count = 16, spread.Seed = 7; })},
       {"Pellets", "PelletSparks", "PelletsOnTargets"},
       {}},
      {"BoltTurret",
       6,
       {Make<BarrelShotSettings>([](auto& shot) { shot.Range = 200; }),
        Make<ShotDelay>([](auto& delay) { delay.Seconds = 0.5f; }), Make<WeaponGaugeValue>(),
        Make<WeaponGaugeLimit>([](auto& limit) { limit.Value = 0.8f; })},
       {"BoltGathers", "BoltEnd", "BoltMiddle", "BoltHit", "BoltEmbers", "BoltMark"},
       {}},
      {"LauncherTurret",
       11,
       {aim, shell, charge, Make<ChargeFillRate>([](auto& rate) { rate.Rate = 0.2f; }),
        Make<ChargeShotCost>([](auto& shot) { shot.Cost = 0.3f; })},
       {"GuideBeam"},
       {}},
  };
}

/// Whether an effect with this name shows particles or lines.
bool IsSeen(const std::string& name) {
  // Accepts an object under its plain name or as a copy of a prefab. Particles must be on the
  // object itself, while a line may also be on a child. An object that exists but has no live
  // particles and no enabled line does not count.
  return std::ranges::any_of(Object::FindObjectsOfType<Transform>(), [&](auto& place) {
    if (place->Name() != name && place->Name() != name + " (copy)") return false;
    // The word template is needed because the type of place depends on the lambda's auto
    // parameter.
    const auto particles = place->template GetComponent<ParticleSystem>();
    const auto line = place->template GetComponentInChildren<LineRenderer>();
    return (particles && particles->ParticleCount() > 0) || (line && line->Enabled);
  });
}
// Searches the record of sound calls, so it also finds a clip that has already ended. Clear the
// record first, or clips of an earlier weapon count too.
bool WasHeard(const std::string& clip) {
  return std::ranges::any_of(platform::SoundCalls(), [&](auto& call) {
    // Relies on the order of the enum: Schedule and the values before it count as starting a
    // sound.
    return call.What <= platform::SoundCall::Schedule && call.Source && call.Source->Clip &&
           call.Source->Clip->Name() == clip;
  });
}

// Asks about this moment, unlike WasHeard(): a source that has stopped or is at volume 0 does not
// count.
bool IsHeard(const std::string& clip) {
  return std::ranges::any_of(Object::FindObjectsOfType<AudioSource>(), [&](const auto& source) {
    return source->IsPlaying() && source->Volume() > 0 && source->Clip && source->Clip->Name() == clip;
  });
}

/// Creates all components of a vehicle's gun, except those for its current state.
Parts GunOf(EntityId vehicle, const WeaponCase& weapon) {
  // Ids follow a fixed layout: the player is at the vehicle's id minus 100, and the gun at the
  // vehicle's id plus 100.
  Parts parts{std::make_shared<VehicleGroupComponent>(vehicle), std::make_shared<PlayerGroupComponent>(vehicle - 100)};
  for (auto& part : VehicleKinds::MediumTurret()) parts.push_back(part);
  for (auto& part : weapon.Settings) parts.push_back(part);
  // Added here for every weapon, so the lists in Weapons() must not contain it as well.
  parts.push_back(Make<ShotCooldownSettings>([](auto& shot) { shot.Seconds = 0.5f; }));
  parts.push_back(Make<WeaponKindComponent>([&](auto& kind) { kind.Kind = static_cast<std::uint8_t>(weapon.Kind); }));
  parts.push_back(Make<WeaponPartsComponent>([&](auto& model) { model.Turret = weapon.Turret; }));
  return parts;
}

}  // namespace

TEST(WeaponLooksRoad, EachKindOfWeaponHasEffectsAndSounds) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId own = test::EnterBattle(run).Id(), gun = own + 100, other = own + 5;
  ServerClient& server = machine.Server.Player().Client;
  // Takes control from the five vehicles own + 1 to own + 5; the last of them is the one the test
  // places by hand.
  for (EntityId bot = own + 1; bot <= other; ++bot) server.Remove<ControlEnabledComponent>(server.Get(bot));
  test::DriveElsewhere(run, server, other);
  const Rigidbody& body = *EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody;

  auto arm = [&](EntityId vehicle, const WeaponCase& weapon) {
    // The new gun takes the id of the old one, so the old one has to go first.
    server.Unshare(vehicle + 100);
    server.Share(vehicle + 100, GunOf(vehicle, weapon), "weapon");
  };
  // The loop keeps the temporary list alive and changes its entries in place.
  for (WeaponCase& weapon : Weapons()) {
    SCOPED_TRACE(weapon.Turret);
    platform::SoundCalls().clear();
    arm(own, weapon);
    bool wasTold = false;
    // 80 steps of 0.05 s make 4 s: the gun rests for the first 30 steps, or 1.5 s, and fires for
    // the other 2.5 s.
    for (int i = 0; i < 80; ++i) {
      if (i == 30) {
        for (const char* effect : {"ArcOnTarget", "ArcOnSurface"}) {
          EXPECT_FALSE(IsSeen(effect) || IsHeard(effect)) << effect << " before it fires";
        }
        Press(KeyCode::Space);
      }
      // Sent again at each step, so the target stays 15 units ahead and turned towards the player
      // even when hits push either vehicle.
      server.Send(Make<MovementReceivedEvent>([&](auto& event) {
                    MovementState state;
                    state.Position = body.Position() + Vector3(0, 1.7f, 15);  // as high as the gun
                    state.Orientation = Quaternion::Euler(0, 180, 0);
                    event.Packet.State = state;
                  }),
                  {&server.Get(other)});
      run.Run(0.05f);
      // Looks after each step, because a short effect may be gone by the end of the loop.
      std::erase_if(weapon.Seen, &IsSeen);
      wasTold |= server.Get(gun).HasComponentOf<TriggerFiringState>();
    }
    Release(KeyCode::Space);
    // No time runs between the release and this check, so it sees the sizes from the last step
    // with the key held.
    for (const auto& quad : Object::FindObjectsOfType<CameraFacingQuad>()) EXPECT_LT(quad->Size, 0.01f);
    // Only guns with a charge tell the server that they fire: here the spray, arc and launcher
    // turrets, but not the pellet and bolt turrets.
    EXPECT_EQ(wasTold, server.Get(gun).HasComponentOf<WeaponCharge>()) << "other players see the shots by this state";
    // Once at the end is enough here, because the record keeps each call since it was cleared.
    std::erase_if(weapon.Heard, &WasHeard);
    EXPECT_THAT(weapon.Seen, testing::IsEmpty()) << "effects that never appeared";
    EXPECT_THAT(weapon.Heard, testing::IsEmpty()) << "sounds that were never played";
    run.Run(0.5f);
  }

  // The loop ended with the launcher on the player's vehicle, so now both vehicles carry one, and
  // two spots must exist.
  arm(other, Weapons().back());
  run.Run(0.5f);
  const auto spots = Object::FindObjectsOfType<CameraFacingQuad>();
  ASSERT_EQ(spots.size(), 2u);
  EXPECT_NE(spots[0]->DrawMaterial, spots[1]->DrawMaterial) << "with one material, both spots would fade together";

  // The player still holds the launcher, so any spray seen from here on belongs to the other
  // vehicle.
  arm(other, Weapons()[0]);
  run.Run(0.5f);
  EXPECT_FALSE(IsSeen("Spray"));
  // Stands in for the other player's trigger: the state is added on the server, and the client has
  // to react to it.
  server.Add(server.Get(other + 100), std::make_shared<TriggerFiringState>());
  run.Run(0.5f);
  EXPECT_TRUE(IsSeen("Spray")) << "another player fires";
}

TEST(WeaponLooksRoad, LatePlayerSeesAndHearsAFiringWeapon) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId own = test::EnterBattle(run).Id(), other = own + 5;
  ServerClient& server = machine.Server.Player().Client;
  for (EntityId bot = own + 1; bot <= other; ++bot) server.Remove<ControlEnabledComponent>(server.Get(bot));
  test::DriveElsewhere(run, server, other);
  const Parts vehicle = server.Get(other).Components();
  for (const WeaponCase& weapon : Weapons()) {
    // Only the spray and arc turrets pass; they are the ones with these clips.
    if (!weapon.Heard.contains("Hiss") && !weapon.Heard.contains("WeaponFires")) continue;
    SCOPED_TRACE(weapon.Turret);
    // Four rounds: a new vehicle at rest, a new one firing, then the same vehicle with a new gun,
    // firing and at rest. The first pair is spelled out to give the braced ones their type.
    for (const auto [fires, isNew] : {std::pair(false, true), {true, true}, {true, false}, {false, false}}) {
      server.Unshare(other + 100);
      if (isNew) server.Unshare(other);
      run.Run(0.3f);
      Parts gun = GunOf(other, weapon);
      // The two branches have different pointer types, so one is converted to ComponentPointer to
      // give the expression a single type.
      gun.push_back(fires ? ComponentPointer(std::make_shared<TriggerFiringState>()) : std::make_shared<IdleState>());
      if (isNew) server.Share(other, vehicle, "vehicle");
      server.Share(other + 100, gun, "weapon");
      run.Run(1.5f);
      // Checks both directions: an effect must appear if the gun fires and lists it, and must be
      // absent otherwise. The arc turret lists none of these three, so they must stay away even
      // while it fires.
      for (const char* effect : {"WeaponFlash", "Flames", "Spray"}) {
        EXPECT_EQ(IsSeen(effect), fires && weapon.Seen.contains(effect)) << effect;
      }
      for (const char* clip : {"Spin", "Hiss", "WeaponFires"}) {
        EXPECT_EQ(IsHeard(clip), fires && weapon.Heard.contains(clip)) << clip;
      }
      // The resting sound is the opposite case: it plays only while the gun does not fire. Only
      // the arc turret lists it.
      EXPECT_EQ(IsHeard("WeaponRests"), !fires && weapon.Heard.contains("WeaponRests"));
    }
  }
}

}  // namespace game
