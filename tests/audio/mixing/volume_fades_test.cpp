/*
 * Checks how far three fades have brought a volume down after a given time, on sources that the
 * `Runtime` moves on in steps of 0.1 s.
 */
#include "audio/mixing/volume_fades.h"

#include <gtest/gtest.h>

#include "audio/players/sound_prefabs.h"
#include "audio/sound_parts.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(VolumeFades, EndInSilence) {
  Runtime runtime;
  Ref<VolumeFadeOut> slow = MakeSound<VolumeFadeOut>();
  Ref<QuickVolumeFadeOut> quick = MakeSound<QuickVolumeFadeOut>();
  Ref<AudioSource> timed;
  GameObject::Create("Timed", [&](GameObject& object) {
    timed = AddSound(object, {"Tone", 10});
    Ref<TimedVolumeFade> fade = object.AddComponent<TimedVolumeFade>();
    fade->StartVolume = 0.8f;
    fade->Duration = 2;
  });
  timed->Play();
  runtime.Advance(0.5f, 0.1f);
  EXPECT_NEAR(slow->Source->Volume(), 2 / 3.0f, 0.001f);
  EXPECT_NEAR(quick->Source->Volume(), 0, 0.001f);
  runtime.Advance(0.5f, 0.1f);
  // One of the fade's 2 seconds has passed: 0.8 * (1 - 1 / 2) = 0.4. A frame takes off 0.04, so a
  // lag of one whole frame would fail.
  EXPECT_NEAR(timed->Volume(), 0.4f, 0.02f);
}
