/*
 * Checks that `StopAll` silences the tracked sounds, passes over a destroyed one and leaves an
 * untracked one playing.
 */
#include "audio/players/tracked_sound.h"

#include <gtest/gtest.h>

#include "audio/sound_parts.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(TrackedSound, AllTrackedSoundsStopTogether) {
  Runtime runtime;
  Ref<TrackedSound> delayed = MakeSound<TrackedSound>(), gone = MakeSound<TrackedSound>(),
                    free = MakeSound<TrackedSound>();
  delayed->Play(0.5f, 0.7f, true);
  gone->Play(0, 1, true);
  free->Play(0, 1, false);
  Object::DestroyImmediate(gone->GetGameObject());
  runtime.Frame(0.1f);
  TrackedSound::StopAll();
  EXPECT_FALSE(delayed->Source->IsPlaying());
  EXPECT_TRUE(free->Source->IsPlaying());
  runtime.Advance(10.2f, 0.1f);
  EXPECT_FALSE(free);
  EXPECT_TRUE(delayed);
  // The silenced object still lives out its delay and clip, 0.5 + 10 s: it is there at 10.3 s and
  // gone at 10.7 s.
  runtime.Advance(0.4f, 0.1f);
  EXPECT_FALSE(delayed);
}
