/*
 * Shows that sounds and videos run by clocks that frames move even when game time stands still or
 * a start is pending. The siren test checks the position in the clip, the output of a filter and
 * the recorded calls. The film test collects events to show that preparation comes first and that
 * the end is reported once.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "platform/audio/testing.h"
#include "platform/core/time.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

// Changes the samples in place, so whatever follows in the chain gets the halved values. The
// maximum is taken after the halving and needs at least one sample.
struct Muffler : Behaviour, SoundFilter {  // halves the volume
  float Loudest = 0;
  void OnAudioFilterRead(std::span<float> samples, int) override {
    for (float& sample : samples) sample /= 2;
    Loudest = *std::max_element(samples.begin(), samples.end());
  }
};

}  // namespace

// Plays a siren at a scheduled time, through a filter and a mixer. Then plays a video.
TEST(AudioTour, ASirenIsScheduledPausedAndResumed) {
  Runtime runtime;
  Time::SetTimeScale(0);  // the game is paused, but sounds continue
  auto mixer = New<AudioMixer>();
  auto siren = GameObject::Create("Siren", [&](GameObject& o) {
    auto source = o.AddComponent<AudioSource>();
    source->Clip = New<AudioClip>("Howl", 2.f);
    source->OutputAudioMixerGroup = New<AudioMixerGroup>(mixer);
    o.AddComponent<Muffler>();
  });
  auto source = siren->GetComponent<AudioSource>();

  source->PlayScheduled(AudioSettings::DspTime() + 1);
  EXPECT_TRUE(source->IsPlaying()) << "a scheduled source counts as playing";
  // Three frames of 0.5 seconds: the siren waits for the first second and then plays for 0.5.
  runtime.Advance(1.5f, 0.5f);
  EXPECT_EQ(source->Time(), 0.5f);
  EXPECT_EQ(siren->GetComponent<Muffler>()->Loudest, 0.5f);

  source->Pause();
  runtime.Frame(1);
  EXPECT_FALSE(source->IsPlaying());
  source->Play();
  // 0.5 + 1.25 = 1.75, and the next frame of 0.25 reaches the length of 2 seconds.
  AdvanceAudio(1.25f);  // advances only the audio clock
  EXPECT_EQ(source->Time(), 1.75f);
  runtime.Frame(0.25f);
  EXPECT_FALSE(source->IsPlaying()) << "the clip has ended";

  source->OutputAudioMixerGroup->AudioMixer->SetFloat("Volume", -80);
  EXPECT_EQ(mixer->GetFloat("Volume"), -80);
  // The schedule, the pause and the resuming `Play` are recorded; moving the clock adds no call.
  EXPECT_EQ(SoundCalls().size(), 3u);
}

TEST(AudioTour, AFilmIsPreparedAndPlayedOnce) {
  Runtime runtime;
  std::vector<std::string> events;
  auto player = GameObject::Create("Intro")->AddComponent<VideoPlayer>();
  player->Clip = New<VideoClip>("Intro", 1280, 720, 1.f);
  player->PrepareCompleted.AddListener([&](const Ref<VideoPlayer>&) { events.push_back("prepared"); });
  player->LoopPointReached.AddListener([&](const Ref<VideoPlayer>&) { events.push_back("end"); });

  player->Play();
  EXPECT_FALSE(player->IsPlaying()) << "the video is not prepared yet";
  // This frame completes the preparation and also carries out the `Play` that was waiting for it.
  runtime.Frame(0.5f);
  EXPECT_TRUE(player->IsPlaying());
  runtime.Advance(1, 0.5f);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(events, (std::vector<std::string>{"prepared", "end"}));
}
