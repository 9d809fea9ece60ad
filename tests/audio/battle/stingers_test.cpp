/*
 * Checks how the battle mixer moves between its snapshots while stingers play and while the player
 * has no control. The tests change the state components of the own vehicle, let time pass and read
 * the newest transition from the recorded list. Stingers can overlap a loss of control or each
 * other, so the tests also check that the end of one does not release a mix that is still needed.
 */
#include <gtest/gtest.h>

#include "audio/battle/team_battle.h"
#include "audio/mixing/game_mixers.h"
#include "audio/sound_battle.h"
#include "battle/vehicle/vehicle_state.h"

using namespace game;
using test::IsHeard;

// Searches from the newest transition backwards and skips those of other mixers. The result joins
// the snapshot's name and the fade time, as in "Held 0.2", and is empty if the battle mixer has
// had no transition.
static std::string LastMix() {
  const Ref<AudioMixer>& mixer = GameMixers::Get().Battle;
  for (auto i = SnapshotTransitions().rbegin(); i != SnapshotTransitions().rend(); ++i) {
    if (i->Mixer == mixer) return i->Snapshots[0]->Name() + " " + ToText(i->Seconds);
  }
  return {};
}

TEST(BattleMix, IsQuieterDuringStingersAndWhileThePlayerIsDestroyed) {
  TeamBattle battle;
  EXPECT_EQ(LastMix(), "Loading 0");
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  EXPECT_TRUE(IsHeard("WelcomeStinger"));
  battle.Run(1);
  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("WelcomeStinger")) << "faded out";
  EXPECT_TRUE(IsHeard("LostStinger"));
  battle.Run(1);
  // Just the name is compared, as the fade time does not matter here. The loss happened 1.6 s ago,
  // and the mix is released by 2.1 s.
  EXPECT_EQ(LastMix().substr(0, 4), "Held") << "the first stinger's end no longer counts";
  battle.Run(0.5f);
  EXPECT_EQ(LastMix(), "Driving 0.2");
}

TEST(BattleMix, KeepsTheMixOfAStingerUntilItsEnd) {
  TeamBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true, .IsGhost = true});
  battle.Run(1);
  tank.Vehicle->RemoveComponentOf<GhostComponent>();
  battle.Run(0.5f);
  EXPECT_EQ(LastMix(), "Held 0.2") << "the welcome";
  battle.Run(2);
  EXPECT_EQ(LastMix(), "Driving 0.2");

  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  battle.Run(3);
  tank.Vehicle->RemoveComponentOf<DestroyedComponent>();
  battle.Run(0.1f);
  EXPECT_TRUE(IsHeard("BackStinger"));
  // Control goes and returns while the stinger is playing. Its return must not release the mix
  // early.
  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  tank.Vehicle->AddComponentOf<ControlEnabledComponent>();
  battle.Run(0.5f);
  EXPECT_EQ(LastMix().substr(0, 4), "Held");
  battle.Run(1.5f);
  EXPECT_EQ(LastMix(), "Driving 0.2");
  // With no stinger left, control alone decides: losing it holds the mix over 0.25 s and regaining
  // it releases the mix over 0.5 s, both at once.
  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(LastMix(), "Held 0.25");
  tank.Vehicle->AddComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(LastMix(), "Driving 0.5") << "no stinger plays any more";
}

TEST(BattleMix, RemovedVehicleDoesNotCountAsReturned) {
  for (bool isGhost : {true, false}) {
    TeamBattle battle;
    test::BattleVehicle tank = battle.Add({.IsOwn = true, .IsGhost = isGhost});
    battle.Run(4);
    if (!isGhost) tank.Vehicle->AddComponentOf<DestroyedComponent>();
    battle.Run(3);
    // Deleting the vehicle also takes away its ghost or destroyed component, which would otherwise
    // mean that the player is back. The two rounds cover one component each.
    battle.Engine().DeleteEntity(*tank.Vehicle);
    battle.Run(0.2f);
    EXPECT_EQ(LastMix(), "Held 0") << isGhost;
    EXPECT_FALSE(IsHeard("BackStinger"));
    EXPECT_FALSE(IsHeard("SayBack"));
  }
}
