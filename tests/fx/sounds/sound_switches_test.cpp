/*
 * A source with an AudioStartOnce plays as soon as its object has been created; with
 * UseSecondEntry it is still silent then and starts by the next frame. A sound that already plays
 * must go on through that frame.
 */
#include "fx/sounds/sound_switches.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using SoundSwitchesTest = FxScene;

TEST_F(SoundSwitchesTest, ASoundStartsAtItsEntryUnlessItPlays) {
  for (bool isLate : {false, true}) {
    Ref<AudioSource> source;
    GameObject::Create("Sound", [&](GameObject& object) {
      source = object.AddComponent<AudioSource>();
      source->Clip = New<AudioClip>("Wind", 10.0f);
      Ref<AudioStartOnce> starter = object.AddComponent<AudioStartOnce>();
      starter->Source = source;
      starter->UseSecondEntry = isLate;
    });
    EXPECT_EQ(source->IsPlaying(), !isLate);
    Frame();
    EXPECT_TRUE(source->IsPlaying());
  }
}
