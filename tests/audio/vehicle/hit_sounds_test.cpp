/*
 * Checks two kinds of hit sounds: one at the place where a shot lands, chosen by the surface, and
 * one on a vehicle that is hit by somebody else. Behaviours with plain sources are attached to
 * entities of an EffectWorld, and events are sent to them by hand. The tests then read the log of
 * sound calls, which is cleared before each event.
 */
#include "audio/vehicle/hit_sounds.h"

#include "audio/weapons/point_sound.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/world/effects/surface_effects.h"
#include "fx/effect_world.h"
#include "platform/audio/testing.h"
#include "platform/graphics/shader.h"
#include "platform/machine/quality.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(HitSounds, SoundDependsOnTheSurface) {
  EffectWorld world;
  QualitySettings::SetQualityLevel(3);
  world.LevelGround();
  IEntity& map = world.AddMap();
  Ref<SurfaceEffectTable> table = world.MapRoot()->AddComponent<SurfaceEffectTable>();
  Ref<SurfaceEffectVariant> surface = GameObject::Create("Surface")->AddComponent<SurfaceEffectVariant>();
  table->Default = surface;
  map.AddComponent(table);
  IEntity& weapon = world.AddWeapon();
  auto& sounds = world.AddBehaviour<SurfaceSoundHolder>(weapon);
  sounds.First = GameObject::Create("First")->AddComponent<AudioSource>();
  sounds.Second = GameObject::Create("Second")->AddComponent<AudioSource>();

  // Kind 3 selects the first source and kind 4 the second. The kinds 0 and 6 stand for surfaces
  // without a sound.
  for (int kind : {0, 3, 4, 6}) {
    surface->Kind = kind;
    SoundCalls().clear();
    HitListEvent shot({}, StaticHit{{3, 0, 3}, Vector3::Up});
    world.Engine().ScheduleEvent(shot, weapon);
    // The event is handled at once, so the call is already logged without a frame in between.
    ASSERT_EQ(SoundCalls().size(), kind == 3 || kind == 4 ? 1u : 0u) << kind;
    if (!SoundCalls().empty()) {
      EXPECT_EQ(SoundCalls()[0].Source, kind == 3 ? sounds.First : sounds.Second);
      EXPECT_EQ(SoundCalls()[0].Source->GetTransform()->Position(), Vector3(3, 0, 3)) << "from where it hit";
    }
  }
  SoundCalls().clear();
  // An event without any hit must stay silent, although the surface table is still in place.
  HitListEvent miss;
  world.Engine().ScheduleEvent(miss, weapon);
  EXPECT_TRUE(SoundCalls().empty());
}

TEST(HitSounds, HitSoundPlaysOnlyForShotsOfOtherVehicles) {
  EffectWorld world;
  world.LevelGround();
  const test::BattleVehicle tank = world.Add({});
  world.AddBehaviour<HitSoundHolder>(*tank.Vehicle).Hit = GameObject::Create("Hit")->AddComponent<AudioSource>();
  IEntity& weapon = world.AddWeapon();
  // Sends an impact on the tank that comes from the given entity and tells whether exactly one
  // sound call followed.
  const auto ringsWhenHitBy = [&](IEntity& source) {
    SoundCalls().clear();
    ImpactEvent impact;
    EventBuilder push = world.Engine().NewEvent(impact);
    push.Attach(*tank.Vehicle);
    // The tank is already attached as the target. If it is the source as well, the event goes out
    // without a weapon.
    if (&source != tank.Vehicle) push.Attach(source);
    push.Schedule();
    return SoundCalls().size() == 1;
  };
  EXPECT_TRUE(ringsWhenHitBy(weapon));
  EXPECT_FALSE(ringsWhenHitBy(*tank.Weapon)) << "its own shell bursts nearby";
  EXPECT_FALSE(ringsWhenHitBy(*tank.Vehicle)) << "it jumps";
  // Added last, because the same weapon had to be heard without the marker first.
  world.AddBehaviour<StreamSoundMarker>(weapon);
  EXPECT_FALSE(ringsWhenHitBy(weapon)) << "a stream has a sound of its own";
}
