/*
 * Checks how the state of sources, mixer groups, snapshots, filters and the listener becomes the
 * list of sounds to be heard. The fixture sets up a runtime, a small sound book and a camera;
 * `Play` starts a looping source, and `Heard` asks for the list anew, so a test can change
 * something and compare again. Sound time is moved on by `AdvanceAudio`, not by running frames.
 */
#include "platform/sound/sound_list.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/audio/sound_filter.h"
#include "platform/audio/testing.h"
#include "platform/graphics/camera.h"
#include "platform/runtime/runtime.h"
#include "platform/sound/clip_recipe.h"

using namespace platform;

namespace {

// Halving the samples lowers the level by 20 * log10(2), about 6.02 dB.
struct Halving : Behaviour, SoundFilter {
  void OnAudioFilterRead(std::span<float> samples, int) override {
    for (float& sample : samples) sample /= 2;
  }
};

struct SoundListTest : testing::Test {
  // Members are built in this order and destroyed in reverse, so the runtime exists before the
  // mixer and the group and outlasts them. The type needs `platform::` because the member has the
  // same name.
  platform::Runtime Runtime;
  SoundBook Book = SoundBook::Read("snapshot Near 0\nsnapshot Dead -20 1500");
  Ref<AudioMixer> Mixer = New<AudioMixer>();
  Ref<AudioMixerGroup> Group = New<AudioMixerGroup>(Mixer);

  SoundListTest() {
    GameObject::Create("Camera", [](GameObject& camera) {
      camera.Tag = "MainCamera";
      camera.AddComponent<Camera>();
      // The camera is away from the origin, so a distance measured from the wrong point would
      // show.
      camera.GetTransform()->SetPosition({100, 0, 0});
    });
  }
  Ref<AudioSource> Play(const Vector3& place, const std::function<void(GameObject&)>& fill = {}) {
    const Ref<GameObject> object = GameObject::Create("Horn", [&](GameObject& horn) {
      const Ref<AudioSource> source = horn.AddComponent<AudioSource>();
      source->Clip = New<AudioClip>("Horn", 10.0f);
      source->Loop = true;
      source->OutputAudioMixerGroup = Group;
      horn.GetTransform()->SetPosition(place);
      // Calling an empty `std::function` throws, hence the condition. `fill` runs inside the build
      // function, so the components it adds are there before the source is started.
      if (fill) fill(horn);
    });
    object->GetComponent<AudioSource>()->Play();
    return object->GetComponent<AudioSource>();
  }
  std::vector<HeardSound> Heard() const { return HeardSounds(Book).Sounds; }
  double Decibels() const {  // relative to a source with full volume
    // `at(0)` throws if nothing is heard, so call this only while a sound is expected. A tenth of
    // the full gain gives -20.
    return 20 * std::log10(Heard().at(0).Gain / SoundList::FirstVolume);
  }
};

}  // namespace

TEST_F(SoundListTest, DistanceMattersOnlyForPlacedGroups) {
  const Ref<AudioSource> horn = Play({100, 0, 40});
  EXPECT_NEAR(Decibels(), 0, 0.01);
  EXPECT_EQ(Heard()[0].Direction, Vector3::Zero);
  Group->IsPlaced = true;
  // The source is 40 away and the gain is 10 / 40 = 0.25, or -12.04 dB. At a distance of 10, as
  // below, the volume is full again.
  EXPECT_NEAR(Decibels(), -12.04, 0.01);
  // The z axis is reversed: a source on the +z side of the camera has the direction -z.
  EXPECT_EQ(Heard()[0].Direction, Vector3(0, 0, -1)) << "ahead";
  horn->GetTransform()->SetPosition({90, 0, 0});
  EXPECT_NEAR(Decibels(), 0, 0.01);
  EXPECT_EQ(Heard()[0].Direction, Vector3(-1, 0, 0)) << "left";
}

TEST_F(SoundListTest, SoundsKeepTheirPlaceWhenTheCameraIsRemoved) {
  Play({100, 0, 40});
  Group->IsPlaced = true;
  EXPECT_NEAR(Decibels(), -12.04, 0.01);
  Object::DestroyImmediate(GameObject::Find("Camera"));
  // Measured from the origin instead, the distance would be about 108 and the level near -20.6 dB.
  EXPECT_NEAR(Decibels(), -12.04, 0.01);
}

TEST_F(SoundListTest, AnEnabledReverbFilterAddsAnEcho) {
  const Ref<AudioReverbFilter> filter = GameObject::Create("Cave")->AddComponent<AudioReverbFilter>();
  filter->Room = -2000;
  filter->Diffusion = 50;
  // `Room` is in hundredths of a decibel: -2000 is -20 dB, a gain of 0.1. `Diffusion` is a
  // percentage, so 50 becomes 0.5.
  EXPECT_FLOAT_EQ(HeardSounds(Book).Echo.Gain, 0.1f);
  EXPECT_FLOAT_EQ(HeardSounds(Book).Echo.Walls.Diffusion, 0.5f);
  filter->SetEnabled(false);
  EXPECT_EQ(HeardSounds(Book).Echo.Gain, 0);
}

TEST_F(SoundListTest, VolumesAndSnapshotsOfTheGroupAreApplied) {
  const Ref<AudioSource> horn = Play({});
  Mixer->SetFloat("Volume", -20);
  EXPECT_NEAR(Decibels(), -20, 0.01);
  Group->VolumeParameter = "HornVolume";
  // `HornVolume` has not been set yet and counts as 0 dB, and the -20 of `Volume` no longer
  // applies.
  EXPECT_NEAR(Decibels(), 0, 0.01) << "the group has its own volume";

  Mixer->TransitionToSnapshots({New<AudioMixerSnapshot>("Near")}, {1}, 0);
  // The transition before this one takes no time, so this one starts from `Near` at 0 dB. After 1
  // of its 2 seconds the level is halfway in decibels, at -10.
  Mixer->TransitionToSnapshots({New<AudioMixerSnapshot>("Dead")}, {1}, 2);
  AdvanceAudio(1);
  EXPECT_NEAR(Decibels(), -10, 0.01) << "the transition is half over";
  EXPECT_NEAR(Heard()[0].HighestTone, 6000, 1);
  AdvanceAudio(1);
  EXPECT_NEAR(Decibels(), -20, 0.01);
  EXPECT_NEAR(Heard()[0].HighestTone, 1500, 1);

  // A volume of -80 counts as off, so the sound leaves the list instead of staying in it with a
  // tiny gain.
  Mixer->SetFloat("HornVolume", -80);
  EXPECT_TRUE(Heard().empty()) << "the volume is switched off";
}

TEST_F(SoundListTest, SoundFiltersSetTheLoudness) {
  const Ref<AudioSource> horn = Play({}, [](GameObject& object) { object.AddComponent<Halving>(); });
  EXPECT_TRUE(Heard().empty()) << "the filters have not run yet";
  AdvanceAudio(0.1);
  EXPECT_NEAR(Decibels(), -6.02, 0.01);
}

TEST_F(SoundListTest, EachStartIsANewSound) {
  const Ref<AudioSource> horn = Play({});
  AdvanceAudio(0.5);
  const HeardSound first = Heard().at(0);
  EXPECT_NEAR(first.Time, 0.5, 1e-6);
  horn->Play();
  // `Start` tells two starts of the same source apart.
  EXPECT_NE(Heard().at(0).Start, first.Start);
  horn->Stop();
  EXPECT_TRUE(Heard().empty());
  horn->PlayDelayed(2);
  // A delayed sound is listed at once, with the time left in `Delay`.
  EXPECT_NEAR(Heard().at(0).Delay, 2, 1e-6);
  AudioListener::Pause = true;
  EXPECT_TRUE(Heard().empty());
}

TEST_F(SoundListTest, SoundsContinueWhileTheListenerIsMuted) {
  Play({});
  AudioListener::Muted = true;
  // Half a second passes while the list is empty, and the sound must be found at 0.5 s afterwards,
  // not at its beginning.
  AdvanceAudio(0.5);
  EXPECT_TRUE(Heard().empty());
  AudioListener::Muted = false;
  EXPECT_NEAR(Heard().at(0).Time, 0.5, 1e-6);
}

TEST_F(SoundListTest, OnlyTheLoudestSoundsAreKept) {
  // The 16 quiet sources start first, so keeping the earliest sounds would fail the check on gain.
  // With 500 voices allowed, `MostSounds` is the limit, and it must be at most 64, the number of
  // loud sources.
  for (int i = 0; i < 80; ++i) Play({})->SetVolume(i < 16 ? 0.1f : 0.5f);
  for (auto [allowed, count] : {std::pair(24, 24), {500, SoundList::MostSounds}}) {
    AudioSettings::Reset({.NumRealVoices = allowed});
    const auto heard = Heard();
    ASSERT_EQ(std::ssize(heard), count);
    for (const HeardSound& sound : heard) EXPECT_NEAR(sound.Gain, 0.5f * SoundList::FirstVolume, 1e-6f);
  }
}
