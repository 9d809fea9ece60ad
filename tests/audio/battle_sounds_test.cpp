/*
 * Checks the sounds of weapons, vehicles, music and mixing in small simulated battles. The tests
 * cause a sound with keys, components or events, let simulated time pass and then look at the
 * playing clips, their volume and their position. Many checks come in pairs just before and just
 * after an expected moment, so a change to a clip length, fade or delay can move a sound out of
 * its window. Reactions that must be immediate are checked without running a frame.
 */
#include <gtest/gtest.h>

#include "audio/battle/battle_sound_bank.h"
#include "audio/mixing/game_mixers.h"
#include "audio/mixing/volume_fades.h"
#include "audio/sound_prefabs.h"
#include "audio/vehicle/contact_sounds.h"
#include "audio/vehicle/turret_sound.h"
#include "audio/weapons/charging_sounds.h"
#include "audio/weapons/positioned_loop.h"
#include "audio/weapons/trigger_click.h"
#include "audio/weapons/weapon_sounds.h"
#include "battle/vehicle/contacts/impact_report.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/battle_progress.h"
#include "battle/world/effects/surface_effects.h"
#include "model/battle/battle.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "sound_battle.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;
using test::SourceOf;

namespace {

TEST(WeaponSounds, AShotIsHeardAtTheMuzzleAndAClickWhileItCools) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  // The second press comes about 0.3 s after the shot, well within this second, so it can only
  // give a click.
  tank.Weapon->AddComponentOf<ShotCooldownSettings>([](auto& cooldown) { cooldown.Seconds = 1; });
  tank.Weapon->AddComponentOf<BarrelShotSettings>([](auto& aim) { aim.Range = 100; });
  battle.Run(0.5f);
  Press(KeyCode::Space);
  battle.Frame();
  // The key is released after one frame so that the next press counts as a new one.
  Release(KeyCode::Space);
  ASSERT_TRUE(IsHeard("Shot"));
  EXPECT_FALSE(IsHeard("TriggerClick"));
  // The vehicle stands at the origin, so a position near 3 along Z shows that the shot sounds at
  // the muzzle and not at the vehicle's centre.
  EXPECT_NEAR(SourceOf("Shot")->GetTransform()->Position().Z, 3, 0.2f);

  battle.Run(0.3f);
  Press(KeyCode::Space);
  battle.Frame();
  Release(KeyCode::Space);
  EXPECT_TRUE(IsHeard("TriggerClick"));
  battle.Run(1.3f);
  EXPECT_FALSE(SourceOf("Shot")) << "0.3 s after its clip";
}

TEST(WeaponSounds, ATurretStartsRunsAndStops) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  Press(KeyCode::X);
  battle.Run(0.3f);
  EXPECT_TRUE(IsHeard("TurretStart"));
  // The start clip has to hand over to the loop between 0.3 s and 0.7 s after the key goes down.
  battle.Run(0.4f);
  EXPECT_FALSE(IsHeard("TurretStart"));
  EXPECT_TRUE(IsHeard("TurretLoop"));
  Release(KeyCode::X);
  battle.Run(0.2f);
  EXPECT_FALSE(IsHeard("TurretLoop"));
  EXPECT_TRUE(IsHeard("TurretStop"));

  Press(KeyCode::X);
  battle.Run(0.1f);
  // The key stays down, so only the loss of control can keep the loop from following the start
  // that it interrupts.
  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("TurretLoop")) << "also when its start was cut short";
}

TEST(WeaponSounds, AChargingWeaponEndsItsSoundWhenItIsReady) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({});
  auto entry = [](const char* name, float length, float delay = 0) {
    // The fade component is switched off in the prefab, or a new sound would begin to fade as soon
    // as it played.
    return SoundSetEntry{
        SoundPrefab<VolumeFadeOut>({name, length}, [](VolumeFadeOut& fade) { fade.SetEnabled(false); }), 0, delay};
  };
  auto settings = GameObject::Create("Sounds")->AddComponent<SoundSetSettings>();
  settings->Charge = entry("Charge", 4);
  settings->Shot = entry("Bang", 1);
  settings->Tail = entry("Tail", 2, 0.5f);
  settings->Drain = entry("Drain", 3);
  IEntity& weapon = *tank.Weapon;
  weapon.AddComponentOf<ReadinessSettings>([](auto& times) {
    times.ChargeTime = 1.5f;
    times.DrainTime = 2;
  });
  weapon.AddComponentOf<WeaponReadiness>([](auto& readiness) { readiness.Value = 0.5f; });
  weapon.AddComponent(settings);

  // The second round shows that the charge sound can start again after it has been ended once.
  for (int shot = 0; shot < 2; ++shot) {
    weapon.AddComponentOf<TriggerDownState>();
    battle.Run(1.4f);
    EXPECT_TRUE(IsHeard("Charge")) << shot;
    // ChargeTime is 1.5 s, so the sound must still be there at 1.4 s and be gone at 1.6 s.
    battle.Run(0.2f);
    EXPECT_FALSE(IsHeard("Charge")) << shot;
    weapon.RemoveComponentOf<TriggerDownState>();
  }
  weapon.AddComponentOf<TriggerDownState>();
  // Firing cuts the charge sound off at once, although the trigger is still down.
  weapon.AddComponentOf<FiringState>();
  EXPECT_FALSE(IsHeard("Charge"));
  EXPECT_TRUE(IsHeard("Bang"));
  EXPECT_TRUE(IsHeard("Tail"));
  for (int i = 0; i < 2; ++i) {
    weapon.AddComponentOf<DrainingState>();
    EXPECT_EQ(settings->Drain.Source->Volume(), 1) << "also after it has faded once";
    EXPECT_FALSE(IsHeard("Bang"));
    // Readiness is 0.5 and a full drain takes 2 s, so the fade lasts 0.5 * 2 = 1 s. After half a
    // second the volume has fallen to 0.5.
    battle.Run(0.5f);
    EXPECT_NEAR(settings->Drain.Source->Volume(), 0.5f, 0.02f) << "over half of the drain time";
    // The state must be left before it can be entered again. The second round then proves that the
    // volume goes back to 1 and not on from where the fade ended.
    weapon.RemoveComponentOf<DrainingState>();
  }
}

TEST(WeaponSounds, ABeamIsHeardWhereItEnds) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({});
  auto loop = GameObject::Create("Beam")->AddComponent<PositionedLoopSound>();
  loop->Prefab = SoundPrefab<SoundPlayer>({"Beam", 5, {}, true});
  loop->ClipA = New<AudioClip>("OnTarget", 5.0f);
  loop->ClipB = New<AudioClip>("OnWall", 5.0f);
  tank.Weapon->AddComponent(loop);
  // A surface without a target selects ClipB and places the player at the point that was hit.
  tank.Weapon->AddComponentOf<CurrentTarget>([](auto& target) { target.Surface = StaticHit{{1, 2, 3}, {}}; });
  EXPECT_TRUE(IsHeard("OnWall"));
  EXPECT_EQ(loop->Player->GetTransform()->Position(), Vector3(1, 2, 3));

  TargetUpdateEvent update;
  // The update now holds a target, so the sound switches to ClipA and moves to it, without a frame
  // in between.
  update.Target.emplace().Position = {4, 5, 6};
  tank.Weapon->ScheduleEvent(update);
  EXPECT_TRUE(IsHeard("OnTarget"));
  EXPECT_EQ(loop->Player->GetTransform()->Position(), Vector3(4, 5, 6));
  tank.Weapon->RemoveComponentOf<CurrentTarget>();
  EXPECT_FALSE(IsHeard("OnTarget"));
}

TEST(WeaponSounds, ALoopFollowsItsStart) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({});
  auto object = GameObject::Create("Slots");
  auto start = object->AddComponent<SpinUpSlot>();
  auto loop = object->AddComponent<SpinLoopSlot>();
  start->Prefab = SoundPrefab<SoundPlayer>({"SpinUp", 3});
  loop->Prefab = SoundPrefab<SoundPlayer>({"SpinLoop", 2, {}, true});
  tank.Weapon->AddComponent(start);
  tank.Weapon->AddComponent(loop);
  TriggerState::EnterFiring(*tank.Weapon);
  // The last recorded call is the loop's. It is scheduled for the end of the 3 s start clip, so
  // that the two join without a gap.
  EXPECT_NEAR(SoundCalls().back().DspTime - AudioSettings::DspTime(), 3, 0.001);
  battle.Run(1);
  // After 1 s the loop is still waiting for its scheduled time. Going idle has to stop the start
  // and cancel the loop as well.
  TriggerState::EnterIdle(*tank.Weapon);
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("SpinUp"));
  EXPECT_FALSE(IsHeard("SpinLoop"));
}

TEST(VehicleSounds, AWallIsLouderTheFasterItIsHit) {
  // Returns the volume of the crash, or 0 if none was heard. Each call builds its own battle, so
  // the two speeds cannot affect each other.
  auto crash = [](float speed) {
    SoundBattle battle;
    battle.Ground({0, 2, 30}, {40, 4, 2});
    test::BattleVehicle tank = battle.Add({.Position = {0, 0, 22}, .IsOwn = true});
    // Holding the key keeps the vehicle driving, so its speed falls below half only when it meets
    // the wall. That fall is what ends the loop below.
    Press(KeyCode::W);
    tank.Body().SetVelocity({0, 0, speed});
    while (tank.Speed() > speed / 2) battle.Frame();
    return IsHeard("Crash") ? SourceOf("Crash")->Volume() : 0;
  };
  const float hard = crash(11);
  EXPECT_GT(hard, 0.4f);
  EXPECT_LT(hard, 1);
  const float light = crash(6);
  EXPECT_GT(light, 0);
  EXPECT_LT(light, hard - 0.1f);
}

TEST(VehicleSounds, RollingFollowsTheGroundAndTheSpeed) {
  SoundBattle battle;
  Ref<SurfaceEffectVariant> soft = GameObject::Create("Soft")->AddComponent<SurfaceEffectVariant>();
  // The table's default surface gets this kind, which makes the ground count as soft: the soft
  // rolling sound is used and the hard one stays silent.
  soft->Kind = 5;
  GameObject::Create("Surfaces")->AddComponent<SurfaceEffectTable>()->Default = soft;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  const VehicleSoundPlayers& sounds = tank.Vehicle->GetComponentOf<VehicleSoundPlayers>();
  Press(KeyCode::W);
  battle.Run(1);
  const float slow = sounds.SecondLoop->Source->Volume();
  EXPECT_GT(slow, 0.05f);
  // The vehicle is still gaining speed in its second second, so the loop must have become louder
  // than after the first.
  battle.Run(1);
  EXPECT_GT(sounds.SecondLoop->Source->Volume(), slow);
  EXPECT_FALSE(IsHeard("RollHard"));

  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  battle.Run(0.5f);
  EXPECT_FALSE(IsHeard("RollSoft"));
}

TEST(VehicleSounds, ALandingIsAsLoudAsItIsHard) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({});
  struct Case {
    float Strength;
    ImpactKind Kind;
    const char* Clip;
    float Volume;
  };
  // The volume grows evenly from 0 at a strength of 1 to 1 at 64 and stays there: 32.5 gives (32.5
  // - 1) / (64 - 1) = 0.5, and 200 is capped at 1. Strength is a squared speed, so full volume is
  // reached at a speed of 8. A wall hit uses the hard clip, the other kinds use soft ones.
  for (const Case& c : std::vector<Case>{{1, ImpactKind::SlopeLanded, nullptr, 0},
                                         {32.5f, ImpactKind::Level, "LandSoft1", 0.5f},
                                         {200, ImpactKind::SlopeLanded, "LandSoft2", 1},
                                         {64, ImpactKind::Wall, "LandHard", 1},
                                         {64, ImpactKind::SlopeHit, "LandSoft3", 1},
                                         {64, ImpactKind::Level, "LandSoft1", 1}}) {
    // The silent case has no clip to look for, so it is checked by comparing the playing clips
    // before and after the event.
    const auto before = test::PlayingClips();
    ImpactReportEvent impact;
    impact.NormalSpeedSquared = c.Strength;
    impact.Kind = c.Kind;
    tank.Vehicle->ScheduleEvent(impact);
    if (c.Clip) {
      ASSERT_TRUE(IsHeard(c.Clip)) << c.Clip;
      EXPECT_EQ(SourceOf(c.Clip)->Volume(), c.Volume) << c.Clip;
    } else {
      EXPECT_EQ(test::PlayingClips(), before);
    }
    // Gives the clip time to end, so that the next case does not find an old one.
    battle.Run(1.5f);
  }
}

TEST(VehicleSounds, AnEndIsHeardToItsEnd) {
  SoundBattle battle;
  // The offset along X tells a sound at the vehicle from one at the origin.
  test::BattleVehicle tank = battle.Add({.Position = {7, 0, 0}});
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  ASSERT_TRUE(IsHeard("VehicleDeath"));
  EXPECT_NEAR(SourceOf("VehicleDeath")->GetTransform()->Position().X, 7, 0.1f);
  EXPECT_TRUE(IsHeard("VehicleExplode"));
  // The source has to outlive the moment of destruction but must clean itself up within 2.9 s.
  battle.Run(2.9f);
  EXPECT_FALSE(SourceOf("VehicleDeath"));
}

struct TeamBattle : SoundBattle {
  IEntity& Map = Engine().CreateEntity("Map");
  IEntity& Battle = Engine().CreateEntity("Battle");
  // Side() runs here while the members are still being initialized. That works because it needs
  // only Engine() from the base, which is complete by then.
  IEntity* Sides[2] = {&Side(1), &Side(2)};

  IEntity& Side(int team) {
    IEntity& side = Engine().CreateEntity("Side");
    side.JoinGroup<TeamGroupComponent>(team);
    side.AddComponentOf<TeamScoreComponent>();
    return side;
  }
  TeamBattle() {
    Map.AddComponentOf<MapRootComponent>([](auto& map) { map.Root = GameObject::Create("Map"); });
    Battle.AddComponentOf<BattleComponent>();
    Battle.AddComponentOf<TeamBattleMarker>();
  }
  void Score(int side, int score) {
    // The listeners get an event without a value, so the new score must already be stored when it
    // is sent.
    Sides[side]->GetComponentOf<TeamScoreComponent>().Score = score;
    ScoreChangedEvent changed;
    Sides[side]->ScheduleEvent(changed);
  }
};

TEST(BattleMusic, TellsHowTheLastSecondsStand) {
  TeamBattle battle;
  battle.Add({.IsOwn = true, .Side = 1});
  battle.Score(0, 5);
  battle.Score(1, 1);
  battle.Battle.AddComponentOf<BattleTimeComponent>([](auto& time) { time.Left = 10; });
  battle.Battle.AddComponentOf<BattleStartedComponent>([](auto& start) { start.Time = GameTime::Now(); });
  battle.Run(4.5f);
  EXPECT_FALSE(IsHeard("LeadTrack"));
  battle.Run(1);
  EXPECT_TRUE(IsHeard("LeadTrack"));

  battle.Battle.AddComponentOf<OutcomeRecord>();
  // The track needs some time to go silent after the outcome, hence the wait before the check.
  battle.Run(1.2f);
  EXPECT_FALSE(IsHeard("LeadTrack"));
  EXPECT_TRUE(IsHeard("Victory"));
}

TEST(BattleMusic, ComparesSides) {
  struct Case {
    bool IsOpen;  // each against all: the lowest entry leads
    int Own, Other;
    const char* Track;
  };
  for (const Case& c : std::vector<Case>{{false, 10, 11, "CloseBattleTrack"},
                                         {false, 10, 13, "BehindTrack"},
                                         {false, 10, 5, "LeadTrack"},
                                         {true, 4, 9, "LeadTrack"},
                                         {true, 4, 8, "CloseBattleTrack"},
                                         {true, 9, 4, "CloseBattleTrack"}}) {
    TeamBattle battle;
    battle.Add({.IsOwn = true, .Side = 1});
    battle.Score(0, c.Own);
    battle.Score(1, c.Other);
    if (c.IsOpen) {
      battle.Battle.RemoveComponentOf<TeamBattleMarker>();
      battle.Battle.AddComponentOf<FreeForAllMarker>();
    }
    BattleTimeLowEvent low;
    // The track is chosen from the state at this moment. For teams, 10 to 11 is still close, 10 to
    // 13 is behind and 10 to 5 is a lead.
    battle.Battle.ScheduleEvent(low);
    EXPECT_TRUE(IsHeard(c.Track)) << c.Own << " " << c.Other;
  }
}

TEST(BattleMusic, TheFieldSoundsAfterWhoScoredLast) {
  TeamBattle battle;
  battle.Add({.IsOwn = true, .Side = 1});
  battle.Battle.AddComponentOf<BattleWaitingComponent>();
  battle.Battle.RemoveComponentOf<BattleWaitingComponent>();
  EXPECT_TRUE(IsHeard("FieldCalm"));
  battle.Score(1, 1);
  // The calm noise gives way gradually, so 3.2 s pass before it has to be gone.
  battle.Run(3.2f);
  EXPECT_FALSE(IsHeard("FieldCalm"));
  EXPECT_TRUE(IsHeard("FieldOthers"));
  battle.Battle.AddComponentOf<OutcomeRecord>();
  // This point would bring up FieldOwn if it counted, which makes the last check meaningful.
  battle.Score(0, 1);  // too late
  battle.Run(3.2f);
  EXPECT_FALSE(IsHeard("FieldOthers"));
  EXPECT_FALSE(IsHeard("FieldOwn"));
}

TEST(BattleMix, StandsBackForStingersAndWhileThePlayerIsDead) {
  TeamBattle battle;
  const Ref<AudioMixer>& mixer = GameMixers::Get().Battle;
  // Finds the newest transition of the battle mixer and ignores those of other mixers. With no
  // match it gives an empty string, which fits none of the expected values.
  auto last = [&] {
    for (auto i = SnapshotTransitions().rbegin(); i != SnapshotTransitions().rend(); ++i) {
      if (i->Mixer == mixer) return i->Snapshots[0]->Name() + " " + ToText(i->Seconds);
    }
    return std::string();
  };
  EXPECT_EQ(last(), "Loading 0");
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  EXPECT_TRUE(IsHeard("WelcomeStinger"));
  battle.Run(1);
  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  // The loss comes while the welcome is still playing, so two stingers overlap. The mix must
  // follow the later one.
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("WelcomeStinger")) << "faded out";
  EXPECT_TRUE(IsHeard("LostStinger"));
  battle.Run(1);
  EXPECT_EQ(last().substr(0, 4), "Held") << "the first stinger's end no longer counts";
  battle.Run(0.5f);
  EXPECT_EQ(last(), "Driving 0.2");
}

}  // namespace
