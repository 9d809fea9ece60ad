/*
 * Checks that a sound is refused while the same kind was played too recently or is still waiting
 * for its delay, and that finished sounds disappear.
 */
#include "services/scene/one_shot_sound.h"

#include <gtest/gtest.h>

#include "audio/players/sound_prefabs.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(OneShotSound, IsNotRepeatedTooSoon) {
  Runtime runtime;
  Ref<GameObject> hit = SoundPrefab<OneShotSound>({"Hit", 1});
  Ref<GameObject> late = SoundPrefab<OneShotSound>({"Late", 1}, [](auto& sound) { sound.Delay = 2; });
  EXPECT_TRUE(OneShotSound::TryPlayThrottled(hit, 1, 0.5f));
  runtime.Frame(0.3f);
  EXPECT_FALSE(OneShotSound::TryPlayThrottled(hit, 1, 0.5f));
  EXPECT_TRUE(OneShotSound::TryPlayThrottled(late, 0, 0.5f)) << "another kind of sound";
  runtime.Frame(0.25f);
  // 0.3 s + 0.25 s = 0.55 s have passed since the first hit, more than the interval of 0.5 s.
  EXPECT_TRUE(OneShotSound::TryPlayThrottled(hit, 1, 0.5f));
  runtime.Frame(0.9f);
  // After 0.25 s + 0.9 s = 1.15 s the interval is over, but the delay of 2 s is not.
  EXPECT_FALSE(OneShotSound::TryPlayThrottled(late, 0, 0.5f)) << "the delayed sound has not started yet";
  runtime.Advance(3, 0.1f);
  EXPECT_TRUE(Object::FindObjectsOfType<OneShotSound>().empty());
  EXPECT_THROW(OneShotSound::CanReplay(2, 0), IndexError);
}
