/*
 * Checks that asking twice for the same sound gives the same prefab, and that a clip cannot change
 * its mixer group.
 */
#include "audio/players/sound_prefabs.h"

#include <gtest/gtest.h>

#include "audio/players/sound_player.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(SoundPrefabs, AClipHasOneMixerGroup) {
  Runtime runtime;
  const GameMixers& mixers = GameMixers::Get();
  Ref<GameObject> horn = SoundPrefab<SoundPlayer>({"Horn", 1, mixers.BattleSounds});
  EXPECT_EQ(SoundPrefab<SoundPlayer>({"Horn", 1, mixers.BattleSounds}), horn);
  EXPECT_EQ(horn->GetComponent<SoundPlayer>()->Source->OutputAudioMixerGroup, mixers.BattleSounds);
  EXPECT_THROW(SoundPrefab<SoundPlayer>({"Horn", 1, mixers.InterfaceSounds}), ArgumentError);
  // The group belongs to the clip: a plain source is refused too, although "Horn" was first made
  // for a `SoundPlayer`.
  EXPECT_THROW(SourcePrefab({"Horn", 1, mixers.Surroundings}), ArgumentError);
}
