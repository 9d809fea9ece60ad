/*
 * Feeds synthetic clips to a mixer, renders interleaved stereo blocks into memory and measures
 * their level and steepness instead of comparing exact samples. A test hands over the whole list
 * of sounds heard now and then mixes. Each call of the fixture's Mix replaces the previous
 * samples, so a measurement covers the latest call only. The mixer keeps its state between calls,
 * which is why several tests render blocks just to let a fade or an echo run out.
 */
#include "platform/sound/sound_mixer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "platform/sound/clip_maker.h"
#include "platform/sound/sound_list.h"

using namespace platform;

namespace {

// Counts frames, so one stereo block holds 512 * 2 = 1024 floats.
constexpr int Block = 512;

/// Returns one second of 250 Hz for "Hum" and of 4 kHz for "High". "Wide" plays only on the left, and "Loop" starts at
/// its loudest point.
ClipSamples ClipOf(const std::string& name) {
  ClipSamples clip{.Sides = name == "Wide" ? 2 : 1};
  for (int i = 0; i < ClipSamples::Rate; ++i) {
    const double turns = (name == "High" ? 4000.0 : 250.0) * i / ClipSamples::Rate + (name == "Loop" ? 0.25 : 0);
    // The peak of 16000 is about 0.49 of the 16-bit range, or -6.2 dB. Whole waves fit into the
    // second (250 or 4000), so a looped clip has no step at its seam.
    clip.Values.push_back(static_cast<std::int16_t>(std::lround(16000 * std::sin(2 * std::numbers::pi * turns))));
    if (clip.Sides == 2) clip.Values.push_back(0);
  }
  return clip;
}

struct MixerTest : testing::Test {
  // The constructor adds the four clips up front, so a request for a clip is an error here.
  SoundMixer Mixer{[](const std::string& name) { ADD_FAILURE() << name; }};
  std::vector<float> Samples;

  MixerTest() {
    for (const char* name : {"Hum", "High", "Wide", "Loop"}) Mixer.Add(name, ClipOf(name));
  }

  void Follow(std::vector<HeardSound> sounds) { Mixer.Follow({std::move(sounds)}); }
  void Mix(int blocks) {
    Samples.assign(static_cast<std::size_t>(blocks) * Block * 2, 0);
    for (int i = 0; i < blocks; ++i)
      Mixer.Mix(std::span(Samples).subspan(static_cast<std::size_t>(i) * Block * 2, Block * 2));
  }
  /// Returns the level of the left (0) or right (1) channel in dB, relative to a full sine wave.
  double Level(int ear) const {
    double sum = 1e-12;
    for (std::size_t i = ear; i < Samples.size(); i += 2) sum += Samples[i] * Samples[i];
    // A full sine has a mean square of 1/2, and size / 4 is half the number of frames, so it gives
    // 0 dB. The 1e-12 keeps the logarithm finite: one silent block gives about -144 dB.
    return 10 * std::log10(sum / (Samples.size() / 4.0));
  }
  double SettledLevel(int ear) {
    // The next Mix overwrites this block, which keeps the transition after a change out of the
    // measurement.
    Mix(1);
    Mix(4);
    return Level(ear);
  }
  double LargestStep() const {
    double step = 0;
    for (std::size_t i = 2; i < Samples.size(); ++i)
      step = std::max<double>(step, std::abs(Samples[i] - Samples[i - 2]));
    return step;
  }
};

}  // namespace

TEST_F(MixerTest, LoudnessAndDirectionAreAudible) {
  HeardSound hum{.Source = 1, .Clip = "Hum", .Loops = true};
  Follow({hum});
  const double full = SettledLevel(0);
  EXPECT_NEAR(SettledLevel(1), full, 0.1);
  hum.Gain = 0.1f;
  Follow({hum});
  EXPECT_NEAR(SettledLevel(0), full - 20, 0.2);

  hum.Gain = 1;
  hum.Direction = {-1, 0, 0};
  Follow({hum});
  const double left = SettledLevel(0), right = SettledLevel(1);
  EXPECT_GT(left, right + 6);
  EXPECT_LT(left, right + 14) << "the other ear hears the sound, too";

  Follow({{.Source = 2, .Clip = "Wide", .Loops = true}});
  EXPECT_GT(SettledLevel(0), -8);
  EXPECT_LT(SettledLevel(1), -80);
}

TEST_F(MixerTest, ChangesCauseNoClicks) {
  // The steepest step of a 250 Hz sine with amplitude 0.5. The clips reach about 0.49 * 0.9 =
  // 0.44, so the waves themselves stay below it and a jump does not.
  const double stepOfHum = 2 * std::numbers::pi * 250 / SoundMixer::Rate * 0.5;
  Follow({{.Source = 2, .Clip = "Loop", .Loops = true, .Gain = 0.9f}});
  Mix(1);
  EXPECT_LT(LargestStep(), stepOfHum);
  Follow({});
  Mix(2);
  // 0.4011 s * 250 Hz = 100.275 waves, which is just past a peak, so an abrupt start would be
  // clearly visible.
  HeardSound hum{.Source = 1, .Clip = "Hum", .Time = 0.4011, .Loops = true, .Gain = 0.9f};
  Follow({hum});
  Mix(1);
  EXPECT_LT(LargestStep(), stepOfHum) << "the loop starts inside a wave";
  hum.Gain = 0.1f;
  Follow({hum});
  Mix(2);
  EXPECT_LT(LargestStep(), stepOfHum);
  hum.Gain = 0.9f;
  Follow({hum});
  Mix(2);
  Follow({});
  Mix(2);
  EXPECT_LT(LargestStep(), stepOfHum) << "the loop ends inside a wave";
  Mix(1);
  EXPECT_LT(Level(0), -80);
}

TEST_F(MixerTest, AScheduledSoundStartsOnceAndOnTime) {
  HeardSound shot{.Source = 1, .Start = 1, .Clip = "Hum", .Time = 0.016, .Delay = 0.03};
  Follow({shot});
  Mix(4);
  const auto first = std::ranges::find_if(Samples, [](float sample) { return std::abs(sample) > 1e-4f; });
  EXPECT_NEAR(static_cast<double>(first - Samples.begin()) / 2 / SoundMixer::Rate, 0.031, 0.0005)
      << "the clip starts at its beginning, and the limiter delays it by 1 ms";

  shot.Delay = 0;
  // Sending the same Start again must not restart the clip. Level sees only the last of the 50
  // blocks.
  for (int i = 0; i < 50; ++i) {
    Follow({shot});
    Mix(1);
  }
  EXPECT_LT(Level(0), -80) << "the source still plays, but its clip has ended";
  shot.Start = 2;
  Follow({shot});
  Mix(2);
  EXPECT_GT(Level(0), -20) << "a new start plays the clip again";
}

TEST_F(MixerTest, ASoundThatEndsSlightlyEarlyIsPlayedToItsEnd) {
  Follow({{.Source = 1, .Clip = "Hum", .Time = 0.9}});
  Mix(1);
  // Unlike the loops above, a clip that plays once goes on after it has left the list, here for
  // the remaining 0.1 s.
  Follow({});
  Mix(3);
  EXPECT_GT(Level(0), -12);
  Mix(2);
  Mix(1);
  EXPECT_LT(Level(0), -80);
}

TEST_F(MixerTest, TheLowPassFilterWorksAndTheOutputNeverClips) {
  HeardSound high{.Source = 1, .Clip = "High", .Loops = true};
  Follow({high});
  const double clear = SettledLevel(0);
  const auto levelAfter = [&](int blocks) {
    for (int i = 0; i < blocks; ++i) {
      Follow({high});
      Mix(1);
    }
    return Level(0);
  };
  high.HighestTone = 900;
  EXPECT_GT(levelAfter(1), clear - 3) << "the filter changes gradually, because a jump would click";
  EXPECT_LT(levelAfter(15), clear - 20);
  high.HighestTone = 24000;
  EXPECT_NEAR(levelAfter(15), clear, 0.2);

  std::vector<HeardSound> many;
  // 64 equal waves add up to about 64 * 0.49 = 31 times full scale, so the limiter has to work
  // hard without making the result quiet.
  for (int i = 0; i < 64; ++i) many.push_back({.Source = i, .Clip = "Hum", .Loops = true});
  Follow(many);
  Mix(10);
  for (float sample : Samples) ASSERT_LE(std::abs(sample), 1.0001f);
  EXPECT_GT(Level(0), -3);
}

TEST_F(MixerTest, PlacedSoundsHaveAnEcho) {
  const auto echoOf = [this](const Vector3& direction, float gain) {
    const HeardSound hum{.Source = 1, .Clip = "Hum", .Loops = true, .Direction = direction};
    const HeardEcho echo{gain, {.DecaySeconds = 2}};
    Mixer.Follow({{hum}, echo});
    Mix(20);
    // The sound leaves but the echo settings stay. Four blocks let the direct sound fade, so the
    // next two contain only the echo.
    Mixer.Follow({{}, echo});
    Mix(4);
    Mix(2);
    const double level = Level(0), step = LargestStep();
    Mixer.Follow({});
    Mix(20);
    EXPECT_LE(LargestStep(), step) << "the echo ends without a click";
    EXPECT_LT(Level(0), -30);
    Mix(2);
    EXPECT_LT(Level(0), -80) << "nothing is left of the echo";
    return level;
  };
  const double full = echoOf(Vector3::Back, 1);
  EXPECT_GT(full, -40);
  EXPECT_LT(echoOf(Vector3::Back, 0.1f), full - 15);
  EXPECT_LT(echoOf(Vector3::Back, 0), -80);
  EXPECT_LT(echoOf(Vector3::Zero, 1), -80) << "sounds without a position have no echo";
}

TEST_F(MixerTest, AClipThatIsLoadedLateStartsAtItsCurrentTime) {
  std::string wanted;
  // The callback writes to wanted, which is declared first and therefore outlives the mixer.
  SoundMixer mixer([&](const std::string& name) { wanted = name; });
  std::vector<float> samples(Block * 2);
  auto loudest = [&](double time) {
    mixer.Follow({{{.Source = 1, .Clip = "Music", .Time = time, .Loops = true}}});
    mixer.Mix(samples);
    return *std::ranges::max_element(samples);
  };
  EXPECT_EQ(loudest(0), 0);
  mixer.Add(wanted, ClipOf("Hum"));
  // 5.5 s is past the end of the one-second clip, but a loop must still be heard there.
  EXPECT_GT(loudest(5.5), 0.2f);
}
