/*
 * Follows the sounds of an object placed in a battle, from its arrival to after its removal. The
 * prefab carries a first sound, a fading hum and a second sound; markers on the entity decide
 * whether the first is played, and deleting the entity starts the ends of the other two.
 */
#include "audio/battle/object_sounds.h"

#include <gtest/gtest.h>

#include "audio/players/sound_prefabs.h"
#include "audio/sound_battle.h"
#include "audio/sound_slots.h"
#include "audio/surroundings/sound_zones.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/objects/prefab_instance.h"

using namespace game;
using test::IsHeard;
using test::SourceOf;

namespace {

using ObjectSoundsTest = SoundSlots;

}  // namespace

TEST_F(ObjectSoundsTest, BattleObjectHumsAndItsSecondSoundPlaysToItsEnd) {
  weapon.AddComponentOf<PrefabAssetComponent>([](auto& prefab) {
    prefab.Asset = GameObject::Prefab("Mine", [](GameObject& mine) {
      AddSound(mine, {"First", 1});
      mine.AddComponent<HeldSoundSettings>()->Prefab = SourcePrefab({"Second", 2});
      mine.AddComponent<AttachedFaderPrefab>()->Prefab =
          SoundPrefab<SimpleAudioFader>({"Hum", 3, {}, true})->GetComponent<SimpleAudioFader>();
    });
  });
  weapon.AddComponentOf<DescentSkippedMarker>();
  weapon.AddComponentOf<FallDoneMarker>();
  EXPECT_FALSE(IsHeard("First")) << "it was there before";
  // Both markers come off first, so that adding FallDoneMarker again counts as a new landing
  // without the skipped descent.
  weapon.RemoveComponentOf<FallDoneMarker>();
  weapon.RemoveComponentOf<DescentSkippedMarker>();
  weapon.AddComponentOf<FallDoneMarker>();
  EXPECT_TRUE(IsHeard("First"));
  battle.Run(1);
  EXPECT_NEAR(SourceOf("Hum")->Volume(), 1, 0.001f);
  battle.Engine().DeleteEntity(weapon);
  battle.Run(0.5f);
  EXPECT_NEAR(SourceOf("Hum")->Volume(), 0.5f, 0.05f) << "although its object has gone";
  // The hum fades over 1 s and is gone after 1.9 s. The second sound lasts 2 s, so it still exists
  // here and has ended at 2.1 s.
  battle.Run(1.4f);
  EXPECT_FALSE(SourceOf("Hum"));
  EXPECT_TRUE(SourceOf("Second"));
  battle.Run(0.2f);
  EXPECT_FALSE(SourceOf("Second"));
}
