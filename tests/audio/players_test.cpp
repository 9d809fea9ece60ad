/*
 * Runs the parts that play, fade and blend sounds against a simulated clock. `Make` builds an
 * object with a source and the part under test, `Runtime` moves the time on in small frames, and
 * the tests compare volumes, states and lifetimes with values worked out from the elapsed time.
 * `SoundCalls` records the scheduled starts, which the volume alone would not show. A `Ref` that
 * tests as false means that its object has been destroyed.
 */
#include <gtest/gtest.h>

#include "audio/mixing/audio_fader.h"
#include "audio/mixing/volume_fades.h"
#include "audio/players/sound_player.h"
#include "audio/players/tracked_sound.h"
#include "audio/sound_prefabs.h"
#include "audio/surroundings/reverb_blend.h"
#include "platform/audio/testing.h"
#include "platform/core/time.h"
#include "platform/runtime/runtime.h"
#include "services/scene/one_shot_sound.h"

using namespace game;

namespace {

/// An object with a source of a clip of 10 seconds, and a part that plays it.
template <class Part>
Ref<Part> Make(const std::function<void(Part&)>& fill = {}) {
  Ref<Part> part;
  GameObject::Create("Sound", [&](GameObject& object) {
    Ref<AudioSource> source = AddSound(object, {"Tone", 10});
    part = object.AddComponent<Part>();
    part->Source = source;
    // `fill` comes after the source is assigned, because the fader test sets the volume through
    // `f.Source` in it. Calling an empty `std::function` would throw, hence the check.
    if (fill) fill(*part);
  });
  return part;
}

TEST(SoundPlayer, FadesBetweenItsLimits) {
  Runtime runtime;
  Ref<SoundPlayer> player = Make<SoundPlayer>([](auto& p) {
    p.FadeInTime = 1;
    p.FadeOutTime = 2;
    p.MaxVolume = 0.8f;
  });
  const AudioSource& source = *player->Source;
  player->FadeIn();
  runtime.Advance(0.5f, 0.1f);
  // Half of `FadeInTime` gives 0.5, not 0.4: the maximum of 0.8 limits the fade but does not
  // stretch it.
  EXPECT_NEAR(source.Volume(), 0.5f, 0.001f);

  player->FadeOut();  // from where it is, without a new start
  runtime.Advance(0.4f, 0.1f);
  EXPECT_NEAR(source.Volume(), 0.3f, 0.001f);
  EXPECT_EQ(player->State(), SoundPlayerState::FadingOut);
  player->FadeIn();
  // The volume climbs from 0.3 to 0.8 in 0.5 s, so the fade ends within this time and the player
  // switches itself off.
  runtime.Advance(0.6f, 0.1f);
  EXPECT_EQ(player->State(), SoundPlayerState::Playing);
  EXPECT_FLOAT_EQ(source.Volume(), 0.8f);
  EXPECT_FALSE(player->Enabled());
  EXPECT_EQ(std::count_if(SoundCalls().begin(), SoundCalls().end(), [](auto& c) { return c.What == SoundCall::Play; }),
            1);

  player->FadeOut();
  // From 0.8 at a rate of 1 / 2 per second the fade needs 1.6 s.
  runtime.Advance(1.7f, 0.1f);
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_THROW(player->SetState(SoundPlayerState(5)), ArgumentError);
}

TEST(SoundPlayer, TheFadeWaitsForADelayedStart) {
  Runtime runtime;
  Ref<SoundPlayer> player = Make<SoundPlayer>([](auto& p) {
    p.StartDelay = 2;
    p.FadeInTime = 1;
  });
  player->FadeIn();
  // The start is handed to the audio clock at once, 2 s ahead, and the volume stays at 0 until
  // then.
  EXPECT_DOUBLE_EQ(SoundCalls().back().DspTime, 2);
  runtime.Advance(1.9f, 0.1f);
  EXPECT_EQ(player->Source->Volume(), 0);
  runtime.Advance(0.6f, 0.1f);
  EXPECT_NEAR(player->Source->Volume(), 0.5f, 0.11f);
}

// Both ends of a fade lie where the volume stands: only the one that it goes to may end it.
TEST(SoundPlayer, AFadeIsNotTakenForItsOwnEnd) {
  Runtime runtime;
  Ref<SoundPlayer> player = Make<SoundPlayer>([](auto& p) { p.FadeInTime = 1; });
  player->FadeIn();
  runtime.Frame(0);  // the game is paused
  EXPECT_EQ(player->State(), SoundPlayerState::FadingIn);
  runtime.Advance(1.1f, 0.1f);

  player->SetMaxVolume(0.3f);  // below the present volume
  EXPECT_FLOAT_EQ(player->Source->Volume(), 0.3f);
  // The source has been cut to 0.3, but the player still reports its own volume of 1.
  EXPECT_EQ(player->Volume(), 1);
  player->FadeOut();
  runtime.Advance(0.6f, 0.1f);
  EXPECT_FALSE(player->Source->IsPlaying());
}

TEST(AudioFader, FadesItsOwnVolumeAndTakesItsTargetAlong) {
  Runtime runtime;
  Ref<DestroyingAudioFader> fader = Make<DestroyingAudioFader>([](auto& f) {
    // This volume is the fader's full level. The fade runs from 0 to 0.5, not to 1.
    f.Source->SetVolume(0.5f);
    f.FadeOutTime = 2;
    f.Target = f.GetGameObject();
  });
  fader->PlayWithFade(2.5f);
  EXPECT_DOUBLE_EQ(SoundCalls().back().DspTime, 2.5);
  runtime.Advance(0.5f, 0.1f);
  // After 0.5 s the volume is half of 0.5, although the clip will not begin before 2.5 s.
  EXPECT_NEAR(fader->Source->Volume(), 0.25f, 0.001f) << "the fade does not wait";
  fader->PlayWithFade();
  EXPECT_NEAR(fader->Level(), 0.5f, 0.001f) << "and goes on";

  fader->FadeOutAndStop();
  // The level stands at 0.5 and falls by 1 / `FadeOutTime`, so it needs 1 s. The fader is still
  // there after 0.9 s and gone after 1.1 s, since its target is its own object.
  runtime.Advance(0.9f, 0.1f);
  EXPECT_TRUE(fader);
  runtime.Advance(0.2f, 0.1f);
  EXPECT_FALSE(fader);
}

TEST(AudioFader, WithoutAFadeItIsAtOnceWhereItBelongs) {
  Runtime runtime;
  // A fade time of 0.01 s counts as no fade: the volume is 1 right after the call, before a frame
  // has run.
  Ref<SimpleAudioFader> fader = Make<SimpleAudioFader>([](auto& f) { f.FadeInTime = 0.01f; });
  fader->PlayWithFade();
  EXPECT_EQ(fader->Source->Volume(), 1);
  fader->FadeOutAndStop();
  runtime.Advance(0.5f, 0.1f);
  fader->PlayWithFade();  // while it fades out
  EXPECT_EQ(fader->Source->Volume(), 1);
  EXPECT_FALSE(fader->Enabled());
}

TEST(OneShotSound, IsNotRepeatedTooSoon) {
  Runtime runtime;
  Ref<GameObject> hit = SoundPrefab<OneShotSound>({"Hit", 1});
  Ref<GameObject> late = SoundPrefab<OneShotSound>({"Late", 1}, [](auto& sound) { sound.Delay = 2; });
  EXPECT_TRUE(OneShotSound::TryPlayThrottled(hit, 1, 0.5f));
  runtime.Frame(0.3f);
  EXPECT_FALSE(OneShotSound::TryPlayThrottled(hit, 1, 0.5f));
  EXPECT_TRUE(OneShotSound::TryPlayThrottled(late, 0, 0.5f)) << "another kind of sound";
  runtime.Frame(0.25f);
  // The second argument is the kind of sound, and each kind has its own waiting time. Kind 1
  // played at 0 s: 0.3 s is too soon, 0.55 s is more than the 0.5 s asked for.
  EXPECT_TRUE(OneShotSound::TryPlayThrottled(hit, 1, 0.5f));
  runtime.Frame(0.9f);
  // The late sound was accepted at 0.3 s and starts at 2.3 s. Now, at 1.45 s, more than 0.5 s have
  // passed since the call, but the wait counts from the start.
  EXPECT_FALSE(OneShotSound::TryPlayThrottled(late, 0, 0.5f)) << "its start is still to come";
  runtime.Advance(3, 0.1f);
  EXPECT_TRUE(Object::FindObjectsOfType<OneShotSound>().empty());
  // There are two kinds, 0 and 1, so 2 is out of range.
  EXPECT_THROW(OneShotSound::CanReplay(2, 0), IndexError);
}

TEST(TrackedSound, AllAreSilencedTogether) {
  Runtime runtime;
  Ref<TrackedSound> delayed = Make<TrackedSound>(), gone = Make<TrackedSound>(), free = Make<TrackedSound>();
  delayed->Play(0.5f, 0.7f, true);
  gone->Play(0, 1, true);
  free->Play(0, 1, false);
  Object::DestroyImmediate(gone->GetGameObject());
  runtime.Frame(0.1f);
  TrackedSound::StopAll();
  EXPECT_FALSE(delayed->Source->IsPlaying());
  // The untracked sound plays on, and its object goes by itself after its 10 s. The delayed one
  // lasts 0.5 s longer, though it is silent.
  EXPECT_TRUE(free->Source->IsPlaying());
  runtime.Advance(10.2f, 0.1f);
  EXPECT_FALSE(free);
  EXPECT_TRUE(delayed);
  runtime.Advance(0.4f, 0.1f);
  EXPECT_FALSE(delayed);
}

TEST(VolumeFades, EndInSilence) {
  Runtime runtime;
  Ref<VolumeFadeOut> slow = Make<VolumeFadeOut>();
  Ref<QuickVolumeFadeOut> quick = Make<QuickVolumeFadeOut>();
  Ref<AudioSource> timed;
  GameObject::Create("Timed", [&](GameObject& object) {
    timed = AddSound(object, {"Tone", 10});
    Ref<TimedVolumeFade> fade = object.AddComponent<TimedVolumeFade>();
    fade->StartVolume = 0.8f;
    fade->Duration = 2;
  });
  timed->Play();
  runtime.Advance(0.5f, 0.1f);
  // A third of the volume is gone after 0.5 s, while the quick fade has already reached 0.
  EXPECT_NEAR(slow->Source->Volume(), 2 / 3.0f, 0.001f);
  EXPECT_NEAR(quick->Source->Volume(), 0, 0.001f);
  runtime.Advance(0.5f, 0.1f);
  EXPECT_NEAR(timed->Volume(), 0.4f, 0.02f);
}

TEST(ReverbBlend, GoesThereAndBack) {
  Runtime runtime;
  Ref<ReverbBlend> reverb;
  GameObject::Create("Cabin", [&](GameObject& object) {
    reverb = object.AddComponent<ReverbBlend>();
    // The blend is off while its filter and presets are being filled in. `BlendIn` switches it on.
    reverb->SetEnabled(false);
    reverb->Filter = object.AddComponent<AudioReverbFilter>();
    reverb->PresetA.Room = -1000;
    reverb->PresetB.Room = 0;
    reverb->PresetB.DecayTime = 3;
    reverb->CurveIn = AnimationCurve::Linear(0, 0, 1, 1.4f);
    reverb->CurveOut = AnimationCurve::Linear(0, 0, 1, 1);
  });
  reverb->BlendIn();
  runtime.Frame(0);
  ASSERT_TRUE(reverb->Enabled()) << "a paused game does not end it";
  runtime.Advance(0.25f, 0.05f);
  // The curve gives 1.4 * 0.5 = 0.7 at half time, so the room is at -1000 + 0.7 * 1000 = -300. At
  // its end the curve gives 1.4, which would be +400 without a limit.
  EXPECT_NEAR(reverb->Filter->Room, -300, 1);
  runtime.Advance(0.3f, 0.05f);
  EXPECT_EQ(reverb->Filter->Room, 0) << "an overshooting curve gives the preset";
  EXPECT_EQ(reverb->Filter->DecayTime, 3);

  reverb->BlendOut();
  runtime.Advance(0.3f, 0.05f);
  // Between 49 and 61 percent of the way back from 0 to -1000 must be done after 0.3 s.
  EXPECT_NEAR(reverb->Filter->Room, -550, 60);
  runtime.Advance(0.35f, 0.05f);
  // At the end of the way back the blend switches off both itself and the filter.
  EXPECT_FALSE(reverb->Enabled());
  EXPECT_FALSE(reverb->Filter->Enabled());
}

}  // namespace
