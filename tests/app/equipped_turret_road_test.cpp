/*
 * Fits a turret with sounds, animation drivers and a particle effect, and then fires it as several
 * kinds of weapon in a practice battle. The prefab is changed before the battle is entered, so
 * that the turrets made from it have the additions. For each weapon the test replaces the gun
 * entity on the server, plays with the fire and sight keys, takes control away in the middle of a
 * shot and swaps the gun's components under fire. Sounds are recognised by clip name in the
 * recorded sound calls, which are cleared before each stage that checks them. Other failures show
 * up through ErrorReporter, which is checked after nearly every step.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "app/battle_run.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "app/scenes/error_reporter.h"
#include "audio/players/sound_prefabs.h"
#include "audio/weapons/charging_sounds.h"
#include "audio/weapons/positioned_loop.h"
#include "audio/weapons/weapon_sounds.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/targeting/line_of_sight.h"
#include "battle/weapons/weapon_settings.h"
#include "extras/fx/vehicle_model/animators/charge_animation.h"
#include "extras/fx/vehicle_model/animators/cooling_animation.h"
#include "framework/make.h"
#include "fx/particles/particle_copies.h"
#include "fx/particles/particle_groups.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/animators/magazine_animation.h"
#include "fx/vehicle_model/animators/spin_animation.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "platform/audio/testing.h"
#include "platform/machine/testing.h"
#include "practice/practice_player.h"

namespace game {
namespace {

using Parts = std::vector<std::shared_ptr<IComponent>>;

// The name ends up as the name of the clip, and WasHeard searches for it later.
Ref<GameObject> Sound(const std::string& name) {
  return SoundPrefab<SoundPlayer>({name, 1, GameMixers::Get().OwnVehicle, true});
}

/// Returns the turret's component of this class, and adds one if it is missing.
template <class T>
Ref<T> Part(GameObject& turret) {
  // A component that the prefab already has is reused, since a second one of the same class would
  // work beside it.
  const Ref<T> own = turret.GetComponent<T>();
  return own ? own : turret.AddComponent<T>();
}

// Gives each slot a sound with a name of its own, so a recorded call shows which slot has played.
// "Shot", which the test also expects, is not among them.
void AddSounds(GameObject& turret) {
  Part<IdleLoopSlot>(turret)->Prefab = Sound("WeaponRests");
  Part<FiringLoopSlot>(turret)->Prefab = Sound("WeaponFires");
  Part<SpinUpSlot>(turret)->Prefab = Sound("SpinUp");
  Part<SpinLoopSlot>(turret)->Prefab = Sound("Spin");
  Part<SightLoopSlot>(turret)->Prefab = Sound("Sight");
  Part<TargetLoopSlot>(turret)->Prefab = Sound("Target");
  Part<HoldLoopSlot>(turret)->Prefab = Sound("Hold");
  Part<FullChargeSlot>(turret)->Prefab = Sound("FullCharge");
  Part<QuartetSoundSettings>(turret)->Prefabs = GameObject::Prefab("SightQuartet", [](GameObject& quartet) {
    auto sounds = quartet.AddComponent<QuartetSoundPrefabs>();
    sounds->Sound1 = Sound("SightComes");
    sounds->Sound2 = Sound("SightIsThere");
    sounds->Sound3 = Sound("SightGoes");
    sounds->Sound4 = Sound("SightShot");
  });
  auto set = Part<SoundSetSettings>(turret);
  // The pointers lead into the component itself, so the loop fills its fields and not copies of
  // them. The first pair is spelled out to fix the type for the other three.
  for (auto [entry, sound] : {std::pair{&set->Charge, "SetCharge"},
                              {&set->Shot, "SetShot"},
                              {&set->Tail, "SetTail"},
                              {&set->Drain, "SetDrain"}})
    entry->Prefab = Sound(sound);
  auto beam = Part<PositionedLoopSound>(turret);
  beam->Prefab = Sound("BeamEnd");
  beam->ClipA = New<AudioClip>("BeamOnTarget", 1.0f);
  beam->ClipB = New<AudioClip>("BeamElsewhere", 1.0f);
  // Puts each PlayerSlot on a child of its own. On the turret itself, Part would find the same
  // component five times and the last sound would replace the others.
  auto slot = [&](const char* name) {
    auto made = turret.Child(name)->AddComponent<PlayerSlot>();
    made->Prefab = Sound(name);
    return made;
  };
  auto fitted = Part<FitSoundSlots>(turret);
  fitted->SlotA = slot("FitRests");
  fitted->SlotB = slot("FitBegins");
  fitted->SlotC = slot("FitTurns");
  fitted->SlotD = slot("FitTurned");
  fitted->SlotE = slot("FitEnds");
}

void AddMovingParts(GameObject& turret) {
  // Makes a new clip on each call, so no two drivers share one.
  auto clip = [] { return New<AnimationClip>("Part", 0.5f); };
  // Generic because the three drivers are different classes that merely have the same two field
  // names.
  auto withClips = [&](auto driver) { driver->FirstClip = clip(), driver->SecondClip = clip(); };
  withClips(Part<TwoPhaseClipDriver>(turret));
  withClips(Part<ScaledClipDriver>(turret));
  withClips(Part<TwoClipFitDriver>(turret));
  Part<FitEventRelay>(turret);
  Part<MultiClipFitDriver>(turret)->Clips = {clip(), clip()};
  Part<RampStateDriver>(turret);
  Part<ReversibleStateDriver>(turret);
  Part<TimedFloatDriver>(turret);
}

void AddLooks(GameObject& turret) {
  Part<MuzzleParticleEffectSettings>(turret)->Prefab =
      GameObject::Prefab("MuzzleSmoke", [](GameObject& smoke) { smoke.AddComponent<ParticleSystem>(); });
}

/// Creates the server's settings for the moving parts.
Parts PartSettings() {
  // Builds new objects on each call, so a weapon never meets settings that were used with the one
  // before.
  return {Make<SightSettings>(),
          Make<CycleTimeComponent>([](auto& time) { time.Value = 2; }),
          Make<SplitTimeComponent>([](auto& time) { time.Value = 1; }),
          Make<RunCountComponent>([](auto& shots) { shots.Count = 1; }),
          Make<ScaleRateComponent>([](auto& scale) { scale.Rate = 0.5f; }),
          Make<SecondTimeComponent>([](auto& time) { time.Value = 1; }),
          Make<RampTimesComponent>(),
          Make<GainComponent>([](auto& gain) { gain.Gain = 0.5f; }),
          Make<FallProgressComponent>(),
          Make<FitWindowComponent>([](auto& window) { window.End = window.Lead = 1, window.Rate = 0.25f; })};
}

// One weapon to try: the number for its kind component, the settings that make it fire, and the
// sounds expected in the first second of firing in addition to "Shot".
struct WeaponCase {
  int Kind;
  Parts Settings;
  std::vector<const char*> Sounds;
};
// The settings in the local variables are shared objects: pause is in all four cases and barrel in
// two. Changing a value through one case would change it in the others.
std::vector<WeaponCase> Weapons() {
  auto aim = Make<AimSettings>([](auto& muzzle) { muzzle.Range = 200, muzzle.MaxUp = muzzle.MaxDown = 6; });
  auto barrel = Make<BarrelShotSettings>([](auto& shot) { shot.Range = 200; });
  auto pause = Make<ShotCooldownSettings>([](auto& shot) { shot.Seconds = 0.5f; });
  auto charge = Make<WeaponCharge>([](auto& full) { full.Value = 1; });
  auto rates = Make<StreamChargeRates>([](auto& each) { each.FillRate = 0.2f, each.DrainRate = 0.3f; });
  // The delay, hold and charge times are at most 0.5, so one second with the key down is enough
  // for a shot. The test's moments for losing control are chosen around these times; a longer time
  // here needs a longer run there.
  return {
      {4,
       {aim, pause, charge, rates, Make<LineOfSightSettings>(),
        Make<RayFanSettings>([](auto& fan) { fan.Angle = 6, fan.Count = 4, fan.Rows = 4; }),
        Make<TargetSelectionSettings>([](auto& choice) { choice.Interval = 0.5f; })},
       {"WeaponFires", "SpinUp"}},
      {6,
       {barrel, pause, Make<ShotDelay>([](auto& delay) { delay.Seconds = 0.5f; }), Make<WeaponGaugeValue>(),
        Make<WeaponGaugeLimit>([](auto& limit) { limit.Value = 0.8f; })},
       {"FitBegins"}},
      {7,
       {barrel, pause, Make<WeaponReadiness>(), Make<ImpactStrength>([](auto& impact) { impact.Impulse = 1; }),
        Make<FalloffSettings>([](auto& fall) { fall.InnerRadius = 50, fall.OuterRadius = 100; }),
        Make<ReadinessSettings>([](auto& time) { time.ChargeTime = time.DrainTime = 0.5f; })},
       {"SetShot", "SetTail"}},
      {10,
       {Make<DirectedShotSettings>([](auto& shot) { shot.Range = 200; }), pause,
        Make<ShotHold>([](auto& hold) { hold.HoldNeeded = 0.3f, hold.ShotValue = 0.5f; }), Make<FireNoticesEnabled>()},
       {"Hold"}},
  };
}

// Compares whole names, so "SightComes" does not count as "Sight". It covers the calls since the
// list was last cleared and skips those without a source or clip.
bool WasHeard(std::string_view clip) {
  return std::ranges::any_of(platform::SoundCalls(), [&](auto& call) {
    return call.What == platform::SoundCall::Play && call.Source && call.Source->Clip &&
           call.Source->Clip->Name() == clip;
  });
}

}  // namespace

/// Tests sounds and moving parts that content can add to a turret. The practice battle has no such turret.
TEST(EquippedTurretRoad, SoundsAndMovingPartsOfATurretFollowItsWeapon) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  // This is the prefab itself and not a copy, so the additions must be finished before EnterBattle
  // creates turrets from it.
  GameObject& turret = *VehiclePrefabs::Turret();
  AddSounds(turret);
  AddMovingParts(turret);
  AddLooks(turret);
  // The ids follow a fixed pattern: with an own vehicle of 1300, the gun is 1400, the player's
  // group 1200 and the other vehicles 1301 to 1305.
  const EntityId own = test::EnterBattle(run).Id(), gun = own + 100;
  ServerClient& server = machine.Server.Player().Client;
  // WasHeard cannot tell whose gun made a sound, so the other five vehicles lose control and their
  // shots stay out of the result.
  for (EntityId bot = own + 1; bot <= own + 5; ++bot) server.Remove<ControlEnabledComponent>(server.Get(bot));

  for (WeaponCase& weapon : Weapons()) {
    SCOPED_TRACE(weapon.Kind);
    // These components tie the gun to its vehicle and player. They stay in place for the weapon's
    // whole turn, unlike those in changing.
    Parts all{
        std::make_shared<VehicleGroupComponent>(own),
        std::make_shared<PlayerGroupComponent>(own - 100),
        Make<ChargeOwnerComponent>([&](auto& owner) { owner.Owner = std::make_shared<ServerEntity>(own); }),
        Make<WeaponKindComponent>([&](auto& kind) { kind.Kind = static_cast<std::uint8_t>(weapon.Kind); }),
    };
    // Keeps the components that are removed and added again later. The same pointers also go into
    // all, so what returns is what the gun started with.
    Parts changing = PartSettings();
    changing.push_back(Make<WeaponPartsComponent>([](auto& model) { model.Turret = "PracticeTurret"; }));
    changing.insert(changing.end(), weapon.Settings.begin(), weapon.Settings.end());
    for (const Parts& parts : {VehicleKinds::MediumTurret(), changing})
      all.insert(all.end(), parts.begin(), parts.end());
    // The new gun uses the same id, so the old one has to leave first. The vehicle stays and must
    // accept the exchange.
    server.Unshare(gun);
    server.Share(gun, all, "weapon");
    run.Run(1);
    ASSERT_FALSE(ErrorReporter::Shown());

    platform::SoundCalls().clear();
    Press(KeyCode::Space);
    run.Run(1);
    EXPECT_TRUE(WasHeard("Shot"));
    for (const char* sound : weapon.Sounds) EXPECT_TRUE(WasHeard(sound)) << sound;
    Release(KeyCode::Space);
    run.Run(1);
    ASSERT_FALSE(ErrorReporter::Shown());

    platform::SoundCalls().clear();
    Press(KeyCode::LeftShift);
    // Long enough for the sight to open fully: the opening sound, the arrival sound and the loop
    // must all have played by then.
    run.Run(0.6f);
    for (const char* sound : {"SightComes", "SightIsThere", "Sight"}) EXPECT_TRUE(WasHeard(sound)) << sound;
    Release(KeyCode::LeftShift);
    run.Run(0.5f);
    EXPECT_TRUE(WasHeard("SightGoes"));

    // With the 0.1 seconds run in the focus loop, the keys are down for about 0.15, 0.45, 0.7 and
    // 1.2 seconds. For the weapon with a hold of 0.3 and the one with a delay of 0.5, this means
    // losing control both before and after the shot is due.
    for (float moment : {0.05f, 0.35f, 0.6f, 1.1f}) {  // the player loses control while shooting
      Press(KeyCode::Space);
      Press(KeyCode::LeftShift);
      run.Run(moment);
      for (bool hasFocus : {false, true}) {
        // Only the moments 0.6 and 1.1 also lose the window's focus and get it back; the time
        // passes in either case.
        if (moment > 0.5f) Focus(hasFocus);
        run.Run(0.05f);
      }
      // Control goes while both keys are down, and they are released without it. The gun therefore
      // misses the release and must not stay stuck in firing or aiming.
      server.Remove<ControlEnabledComponent>(server.Get(own));
      run.Run(0.1f);
      Release(KeyCode::Space);
      Release(KeyCode::LeftShift);
      server.Add(server.Get(own), std::make_shared<ControlEnabledComponent>());
      // Gives the weapon time to recover, so that a missing shot below means a stuck state and not
      // an empty charge.
      run.Run(1);
      platform::SoundCalls().clear();
      Press(KeyCode::Space);
      run.Run(1);
      EXPECT_TRUE(WasHeard("Shot")) << "the player can shoot again after " << moment;
      Release(KeyCode::Space);
      run.Run(0.5f);
      ASSERT_FALSE(ErrorReporter::Shown());
    }

    Press(KeyCode::Space);
    // The 0.1 seconds after the removal let the game run without the component while Space is
    // down. The first weapon has 18 of them (10 for moving parts, 1 for the model, 7 of its own),
    // which takes 3.6 seconds.
    for (const auto& part : changing) {  // the server replaces the components while the gun fires
      server.Remove(server.Get(gun), ClassOf(*part));
      run.Run(0.1f);
      server.Add(server.Get(gun), part);
      run.Run(0.1f);
      ASSERT_FALSE(ErrorReporter::Shown()) << ClassOf(*part).Name;
    }
    Release(KeyCode::Space);
  }
  // Finally the vehicle disappears under a firing gun, and the gun remains alone for half a second
  // before it goes too. The key is never released, so the shot has to end by itself.
  Press(KeyCode::Space);
  run.Run(0.4f);
  server.Unshare(own);
  run.Run(0.5f);
  server.Unshare(gun);
  run.Run(0.5f);
  EXPECT_FALSE(ErrorReporter::Shown());
}

}  // namespace game
