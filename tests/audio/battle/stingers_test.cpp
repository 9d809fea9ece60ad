#include <gtest/gtest.h>

#include "audio/battle/team_battle.h"
#include "audio/mixing/game_mixers.h"
#include "audio/sound_battle.h"
#include "battle/vehicle/vehicle_state.h"

using namespace game;
using test::IsHeard;

TEST(BattleMix, StandsBackForStingersAndWhileThePlayerIsDead) {
  TeamBattle battle;
  const Ref<AudioMixer>& mixer = GameMixers::Get().Battle;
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
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("WelcomeStinger")) << "faded out";
  EXPECT_TRUE(IsHeard("LostStinger"));
  battle.Run(1);
  EXPECT_EQ(last().substr(0, 4), "Held") << "the first stinger's end no longer counts";
  battle.Run(0.5f);
  EXPECT_EQ(last(), "Driving 0.2");
}
