/*
 * Checks how an audio source starts, pauses, seeks, loops and ends while the runtime moves time in
 * known steps. The fixture holds the runtime, and `Make` puts a source on a new object with the
 * wanted length, looping and start on awake. The tests mostly issue calls, run a frame, then
 * compare `IsPlaying` and `Time`. Filters write what they receive to the shared list `heard`,
 * which the filter test clears at its start and empties again as it compares.
 */
#include <gtest/gtest.h>

#include "platform/audio/testing.h"
#include "platform/core/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

class AudioSourceTest : public testing::Test {
 protected:
  // The fields are set in the creation callback, which runs before the object is activated.
  // `PlayOnAwake` and the clip are therefore in place when the source decides whether to start.
  Ref<AudioSource> Make(float length, bool loops = false, bool playsOnAwake = false) {
    return GameObject::Create("Bell",
                              [&](GameObject& o) {
                                auto source = o.AddComponent<AudioSource>();
                                source->Clip = New<AudioClip>("Chime", length);
                                source->Loop = loops;
                                source->PlayOnAwake = playsOnAwake;
                              })
        ->GetComponent<AudioSource>();
  }
  // GoogleTest builds a new fixture for each test, so the audio clock starts at zero every time.
  Runtime runtime;
};

std::vector<std::string> heard;

// Records each call as note, sample count and channel count, so "a128/2" is filter "a" with 128
// samples in 2 channels. Adding 1 to the first sample shows whether the filters work on the same
// buffer one after another.
struct Ear : Behaviour, SoundFilter {
  std::string Note;
  // Static, so one function serves all ears. It is called after the ear has been recorded.
  static inline std::function<void(Ear&)> React;
  void OnAudioFilterRead(std::span<float> samples, int channels) override {
    heard.push_back(Note + std::to_string(samples.size()) + "/" + std::to_string(channels));
    samples[0] += 1;
    if (React) React(*this);
  }
};

}  // namespace

// All steps drive the same source, so each row starts from the state the row before it left, and
// their order matters. `Time` is the position in the clip: after "pitch" it is 0.5 + 0.25 * 2 = 1.
// In "resumed later" the delay uses 0.5 of the 0.75 seconds, and the other 0.25 at pitch 2 give 1
// + 0.5 = 1.5. "To the end" would reach 3 in a clip of 2 seconds, so the source stops and its time
// returns to 0.
TEST_F(AudioSourceTest, PlaysItsClipToTheEnd) {
  struct {
    const char* What;
    std::function<void(AudioSource&)> Do;
    float Seconds;
    bool IsPlaying;
    float Time;
  } steps[] = {
      {"a time set before the start survives it", [](AudioSource& s) { s.SetTime(1), s.Play(); }, 0.5f, true, 1.5f},
      {"a second start restarts the clip", [](AudioSource& s) { s.Play(); }, 0.5f, true, 0.5f},
      {"pitch", [](AudioSource& s) { s.Pitch = 2; }, 0.25f, true, 1},
      {"paused", [](AudioSource& s) { s.Pause(); }, 1, false, 1},
      {"resumed later", [](AudioSource& s) { s.PlayDelayed(0.5f); }, 0.75f, true, 1.5f},
      {"stopped and played in one frame", [](AudioSource& s) { s.Stop(), s.Play(); }, 0.5f, true, 1},
      {"to the end", [](AudioSource&) {}, 1, false, 0},
      {"scheduled, with its place", [](AudioSource& s) { s.SetTime(1), s.PlayDelayed(1); }, 0.5f, true, 1},
      {"then started at once instead", [](AudioSource& s) { s.Play(); }, 0.25f, true, 1.5f},
      {"a scheduled start is stopped", [](AudioSource& s) { s.Stop(), s.PlayDelayed(1), s.Stop(); }, 2, false, 0},
      {"disabled", [](AudioSource& s) { s.Play(), s.SetEnabled(false), s.SetEnabled(true); }, 1, false, 0},
      {"without a clip", [](AudioSource& s) { s.Clip = nullptr, s.Play(); }, 0, false, 0},
      {"without a clip, scheduled", [](AudioSource& s) { s.PlayDelayed(0.5f); }, 0.25f, true, 0},
      {"and over at once", [](AudioSource&) {}, 0.25f, false, 0},
  };
  auto source = Make(2);
  for (auto& step : steps) {
    step.Do(*source);
    runtime.Frame(step.Seconds);
    // A source that waits for its scheduled start already counts as playing, and its time stands
    // still until then.
    EXPECT_EQ(source->IsPlaying(), step.IsPlaying) << step.What;
    // Exact comparison works because the times are sums of binary fractions such as 0.25 and 0.5.
    EXPECT_EQ(source->Time(), step.Time) << step.What;
  }
}

// Neither 0.1 nor 0.3 is exact in binary, yet the third step must end the clip and not leave a
// tiny rest for a fourth. The looping source wraps to about 0, hence the tolerance.
TEST_F(AudioSourceTest, EndsWithTheLastOfManySmallSteps) {
  auto once = Make(0.3f), round = Make(0.3f, true);
  once->Play();
  round->Play();
  runtime.Advance(0.3f, 0.1f);
  EXPECT_FALSE(once->IsPlaying());
  EXPECT_TRUE(round->IsPlaying());
  EXPECT_NEAR(round->Time(), 0, 1e-6);
  // One frame may pass the end of the loop: 0.4 is a full round of 0.3 plus 0.1.
  runtime.Frame(0.4f);
  EXPECT_NEAR(round->Time(), 0.1f, 1e-6);
}

// The witness sits on the parent and looks at the source of its child from `Awake`. The source
// must have started by then, and a `Stop` made there must not be undone by a later start.
TEST_F(AudioSourceTest, StartsBeforeBehavioursWake) {
  struct Witness : Behaviour {
    bool WasPlaying = false;
    void Awake() override {
      WasPlaying = GetComponentInChildren<AudioSource>()->IsPlaying();
      GetComponentInChildren<AudioSource>()->Stop();
    }
  };
  auto root = GameObject::Create("Root", [](GameObject& o) {
    o.AddComponent<Witness>();
    o.Child("Bell", [](GameObject& bell) {
      auto source = bell.AddComponent<AudioSource>();
      source->Clip = New<AudioClip>("Chime", 9.f);
      source->PlayOnAwake = true;
    });
  });
  auto source = root->GetComponentInChildren<AudioSource>();
  EXPECT_TRUE(root->GetComponent<Witness>()->WasPlaying);
  EXPECT_FALSE(source->IsPlaying()) << "an `Awake` has stopped the source";
  root->SetActive(false);
  root->SetActive(true);
  // `Awake` does not run a second time, so nothing stops the source after this activation.
  EXPECT_TRUE(source->IsPlaying()) << "`PlayOnAwake` plays at each activation";
  root->SetActive(false);
  // On an inactive object `Play` has no effect and writes nothing to the log.
  source->Play();
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_TRUE(LogLines().empty()) << "a hidden source is silent on purpose";
}

// The pause halts the audio clock and not the single source, which still reports that it is
// playing. The five paused seconds are not made up for: afterwards only the frame of 0.5 counts.
TEST_F(AudioSourceTest, APausedListenerPausesAllSources) {
  auto source = Make(1);
  source->Play();
  AudioListener::Pause = true;
  runtime.Frame(5);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_EQ(AudioSettings::DspTime(), 0);
  AudioListener::Pause = false;
  runtime.Frame(0.5f);
  EXPECT_EQ(source->Time(), 0.5f);
}

TEST_F(AudioSourceTest, FiltersGetPlayingSourcesAndCanStopThem) {
  heard.clear();
  auto source = Make(9);
  auto object = source->GetGameObject();
  for (const char* note : {"a", "b", "c"}) object->AddComponent<Ear>()->Note = note;
  // Disables "b", which must then be missing from each list below.
  object->GetComponents<Ear>()[1]->SetEnabled(false);
  runtime.Frame(0.1f);
  // Filters are not called while their source is silent.
  EXPECT_TRUE(heard.empty());
  source->Play();
  runtime.Frame(0.1f);
  EXPECT_EQ(std::exchange(heard, {}), (std::vector<std::string>{"a128/2", "c128/2"}));

  float samples[] = {0, 0, 0};
  PumpSound(source, samples, 1);
  // "a" and "c" have each added 1 to the same buffer.
  EXPECT_EQ(samples[0], 2);
  EXPECT_EQ(std::exchange(heard, {}), (std::vector<std::string>{"a3/1", "c3/1"}));

  auto other = Make(9);
  other->Play();
  Ear::React = [&](Ear& ear) {
    Ear::React = nullptr;
    Object::DestroyImmediate(other->GetGameObject());
    Object::DestroyImmediate(ear.GetGameObject());
  };
  // "a" destroys its own object and another playing source in the middle of the mixing. "c" must
  // not be called afterwards, and the mixing must cope with the vanished sources.
  runtime.Frame(0.1f);
  EXPECT_EQ(std::exchange(heard, {}), std::vector<std::string>{"a128/2"});
}

TEST_F(AudioSourceTest, IsClonedWithItsSettings) {
  auto source = Make(2);
  source->SetVolume(1.5f);
  // The volume is limited to 1, so 1.5 is cut.
  EXPECT_EQ(source->Volume(), 1);
  source->SetVolume(0.25f);
  source->SetTime(1);
  auto copy = Object::Instantiate(source);
  EXPECT_EQ(copy->Volume(), 0.25f);
  EXPECT_EQ(copy->Clip, source->Clip);
  // The volume and the clip are copied, but the place in the clip is not.
  EXPECT_EQ(copy->Time(), 0);
}

TEST_F(AudioSourceTest, RecordsItsCallsForTests) {
  auto source = Make(2);
  source->PlayScheduled(3.5);
  source->Pause();
  source->Play();
  // `ASSERT_EQ` leaves the test here if calls are missing, before the list is indexed.
  ASSERT_EQ(SoundCalls().size(), 3u);
  EXPECT_EQ(SoundCalls()[0].What, SoundCall::Schedule);
  EXPECT_EQ(SoundCalls()[0].DspTime, 3.5);
  EXPECT_EQ(SoundCalls()[1].What, SoundCall::Pause);
  EXPECT_EQ(SoundCalls()[2].Source, source);

  auto mixer = New<AudioMixer>();
  auto calm = New<AudioMixerSnapshot>("Calm");
  mixer->TransitionToSnapshots({calm}, {1}, 0.5f);
  ASSERT_EQ(SnapshotTransitions().size(), 1u);
  EXPECT_EQ(SnapshotTransitions()[0].Snapshots[0]->Name(), "Calm");

  std::vector<bool> changes;
  AudioSettings::Changed().AddListener([&](bool byDevice) { changes.push_back(byDevice); });
  auto configuration = AudioSettings::GetConfiguration();
  configuration.NumRealVoices = 64;
  AudioSettings::Reset(configuration);
  EXPECT_EQ(AudioSettings::GetConfiguration().NumRealVoices, 64);
  // A reset made by code reports `false`, once.
  EXPECT_EQ(changes, std::vector<bool>{false});
}
