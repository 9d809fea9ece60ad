/*
 * Checks that starting one source of a pair stops the other.
 */
#include "extras/audio/players/audio_source_pair_switch.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace game;

TEST(AudioSourcePairSwitch, PlaysOnlyOneOfTwoSources) {
  Runtime runtime;
  Ref<AudioSourcePairSwitch> sounds;
  GameObject::Create("Sounds", [&](GameObject& object) {
    sounds = object.AddComponent<AudioSourcePairSwitch>();
    for (Ref<AudioSource>* source : {&sounds->First, &sounds->Second}) {
      *source = object.AddComponent<AudioSource>();
      (*source)->Clip = New<AudioClip>("Sound", 1.0f);
    }
  });
  sounds->PlayFirst();
  EXPECT_TRUE(sounds->First->IsPlaying());
  // No time passes between the calls, so the clip of one second can't have ended by itself; the
  // switch must have stopped it.
  sounds->PlaySecond();
  EXPECT_TRUE(!sounds->First->IsPlaying() && sounds->Second->IsPlaying());
}
