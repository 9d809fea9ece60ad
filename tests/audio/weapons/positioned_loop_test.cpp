/*
 * Takes a beam's looping sound through target and trigger states and checks which of its two clips
 * plays and where its player stands. A static surface gives one clip and a target the other, and
 * the player moves to the point that was hit.
 */
#include "audio/weapons/positioned_loop.h"

#include <gtest/gtest.h>

#include "audio/players/sound_prefabs.h"
#include "audio/sound_battle.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/current_target.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;

TEST(PositionedLoop, BeamPlaysItsSoundWhereItEnds) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({});
  auto loop = GameObject::Create("Beam")->AddComponent<PositionedLoopSound>();
  loop->Prefab = SoundPrefab<SoundPlayer>({"Beam", 5, {}, true});
  loop->ClipA = New<AudioClip>("OnTarget", 5.0f);
  loop->ClipB = New<AudioClip>("OnWall", 5.0f);
  tank.Weapon->AddComponent(loop);
  tank.Weapon->AddComponentOf<CurrentTarget>([](auto& target) { target.Surface = StaticHit{{1, 2, 3}, {}}; });
  EXPECT_FALSE(IsHeard("OnWall")) << "it only points there";
  tank.Weapon->AddComponentOf<TriggerFiringState>();
  EXPECT_TRUE(IsHeard("OnWall"));
  EXPECT_EQ(loop->Player->GetTransform()->Position(), Vector3(1, 2, 3));

  TargetUpdateEvent update;
  update.Target.emplace().Position = {4, 5, 6};
  tank.Weapon->ScheduleEvent(update);
  EXPECT_TRUE(IsHeard("OnTarget"));
  EXPECT_EQ(loop->Player->GetTransform()->Position(), Vector3(4, 5, 6));
  // Losing the target silences the loop while the trigger is still down. Pulling the trigger again
  // without a target must not bring back the last clip.
  tank.Weapon->RemoveComponentOf<CurrentTarget>();
  EXPECT_FALSE(IsHeard("OnTarget"));
  tank.Weapon->RemoveComponentOf<TriggerFiringState>();
  tank.Weapon->AddComponentOf<TriggerFiringState>();
  EXPECT_FALSE(IsHeard("OnTarget")) << "it shoots into the air";
}
