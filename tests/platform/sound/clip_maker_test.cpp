/*
 * Checks the sound book and the clips made from its recipes. One test makes every clip and
 * measures its peak, loudness, tone balance and edges with the helper functions; others compare
 * the levels in the recipes, check that making a clip is repeatable, and feed the parser good and
 * bad text. `CheckClip` is run through `Workers::ForEach`, so it works on its own copies of the
 * samples and only reads the book.
 */
#include "platform/sound/clip_maker.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "platform/core/errors.h"
#include "platform/machine/files.h"
#include "platform/machine/workers.h"
#include "platform/sound/clip_recipe.h"

using namespace platform;

namespace {

// Reads the book on first use and keeps it until the program ends, so pointers to its recipes stay
// valid. The path starts from `/proc/self/exe`, so it does not depend on the working directory but
// needs Linux.
const SoundBook& Book() {
  static const SoundBook book = SoundBook::Read(File::ReadAllText(
      std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/StreamingAssets/sounds.txt"));
  return book;
}

/// Returns the samples of the first channel, from -1 to 1.
std::vector<double> FirstSide(const ClipSamples& clip) {
  std::vector<double> side;
  // Channels are interleaved, so each jump of `Sides` lands on the first one. Dividing by 32768
  // turns -32768 into -1 and 16384 into 0.5.
  for (std::size_t i = 0; i < clip.Values.size(); i += clip.Sides) side.push_back(clip.Values[i] / 32768.0);
  return side;
}

/// Returns only the frequencies above a limit. By default, four filters in a row remove the others completely.
std::vector<double> Above(double hertz, std::vector<double> samples, int times = 4) {
  // Prepares a second-order high-pass filter. Dividing the sine by 1.4, twice a Q of 0.7, avoids a
  // marked peak near the limit.
  const double angle = 2 * std::numbers::pi * hertz / ClipSamples::Rate, c = std::cos(angle), a = std::sin(angle) / 1.4;
  for (; times > 0; --times) {
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (double& sample : samples) {
      const double y = ((1 + c) / 2 * (sample - 2 * x1 + x2) + 2 * c * y1 - (1 - a) * y2) / (1 + a);
      // The input must be stored before `sample` is overwritten with the output. A constant input
      // cancels out in `sample - 2 * x1 + x2`, which is what removes the lowest tones.
      x2 = std::exchange(x1, sample);
      y2 = std::exchange(y1, y);
      sample = y;
    }
  }
  return samples;
}

// Gives the mean power in decibels: a steady 0.1 gives -20. The tiny addend turns silence into
// -120 instead of minus infinity. The list must not be empty, or 0 is divided by 0.
double Power(const std::vector<double>& samples) {
  double sum = 0;
  for (const double sample : samples) sum += sample * sample;
  return 10 * std::log10(sum / static_cast<double>(samples.size()) + 1e-12);
}

// Looks at `from` up to but not including `to`, without a bounds check, so `to` must not exceed
// the size.
double Largest(const std::vector<double>& samples, std::size_t from, std::size_t to) {
  double most = 0;
  for (std::size_t i = from; i < to; ++i) most = std::max(most, std::abs(samples[i]));
  return most;
}

void CheckClip(const ClipRecipe& recipe) {
  // Names the clip in each failure message, since all clips go through the same checks.
  SCOPED_TRACE(recipe.Name);
  const ClipSamples clip = MakeClip(recipe);
  const std::vector<double> side = FirstSide(clip);
  ASSERT_EQ(side.size(), static_cast<std::size_t>(std::lround(recipe.Seconds * ClipSamples::Rate)));
  const double peak = Largest(side, 0, side.size());
  // -1 dB is 10^(-1/20), about 0.891 of full scale.
  EXPECT_LT(peak, 0.891) << "the peak is above -1 dB";
  EXPECT_GT(peak, 0.01) << "the clip is silent";
  EXPECT_NEAR(LoudnessOf(clip), recipe.Level, 0.5);
  // A gap of 40 dB means that less than 1/10000 of the power is left above about 6000 Hz.
  EXPECT_LT(Power(Above(6000, side)), Power(side) - 40) << "the clip hisses";
  // A single, gentler pass may cost at most 8 dB, so about 16% of the power must remain once the
  // low tones are weakened.
  EXPECT_GT(Power(Above(180, side, 1)), Power(side) - 8) << "small speakers cannot play the clip";
  if (recipe.Loops) {
    double step = 0;
    // The jump from the last sample back to the first may be no larger than the largest one inside
    // the clip.
    for (std::size_t i = 1; i < side.size(); ++i) step = std::max(step, std::abs(side[i] - side[i - 1]));
    EXPECT_LE(std::abs(side.front() - side.back()), step) << "the loop clicks where it restarts";
  } else {
    // The first half millisecond must stay below 30% of the peak, and the last 5 ms below 0.02 of
    // full scale.
    EXPECT_LT(Largest(side, 0, ClipSamples::Rate / 2000), 0.3 * peak) << "the clip starts with a click";
    EXPECT_LT(Largest(side, side.size() - ClipSamples::Rate / 200, side.size()), 0.02) << "the clip ends abruptly";
  }
}

}  // namespace

TEST(Clips, HaveNoClicksNoiseOrHarshTones) {
  std::vector<const ClipRecipe*> recipes;
  for (const auto& [name, recipe] : Book().Clips) recipes.push_back(&recipe);
  // Guards against a book that was read only in part, whose few clips could all pass.
  ASSERT_GT(recipes.size(), 90u);
  Workers::ForEach(static_cast<int>(recipes.size()), [&](int i) { CheckClip(*recipes[i]); });
}

TEST(Clips, HaveBalancedLevels) {
  const auto& clips = Book().Clips;
  for (const auto& [name, level] : std::map<std::string, double>{{"Exploding", -17},
                                                                 {"Shot", -17},
                                                                 {"ArmourHit", -22},
                                                                 {"Engine2250OnLoad", -22},
                                                                 {"Engine750OffLoad", -31},
                                                                 {"Selection", -21},
                                                                 {"MenuMusicGround", -18},
                                                                 {"LeadTrack", -19},
                                                                 {"MapAmbienceGround", -28},
                                                                 {"TurretStart", -30},
                                                                 {"FieldCalm", -34}}) {
    EXPECT_EQ(clips.at(name).Level, level) << name;
  }
  for (const auto& [name, recipe] : clips) {
    // Music has a lower volume setting and no sudden starts.
    const bool isMusic = name.ends_with("Track") || name.starts_with("MenuMusic");
    // The ceiling is -18 for music, -17 for two effects and -21 for the rest, so `LeadTrack` at
    // -19 passes only because it counts as music.
    EXPECT_LE(recipe.Level, isMusic ? -18 : name == "Exploding" || name == "Shot" ? -17 : -21) << name;
  }
  // These three have a stricter ceiling than the general -21.
  for (const char* atDeath : {"VehicleDeath", "VehicleExplode", "SayLost"}) EXPECT_LE(clips.at(atDeath).Level, -23);
}

TEST(Clips, AreTheSameEachTime) {
  const ClipRecipe& shot = Book().Clips.at("Shot");
  EXPECT_EQ(MakeClip(shot).Values, MakeClip(shot).Values);
  EXPECT_NE(MakeClip(Book().Clips.at("LandSoft1")).Values, MakeClip(Book().Clips.at("LandSoft2")).Values);
}

TEST(SoundBook, ErrorsNameTheLine) {
  // Mixes a comment line, a trailing comment and an empty line with the values. `200>100` is a
  // glide that ends at 100.
  const SoundBook book =
      SoundBook::Read("# A horn\nHorn 2 loop level -20; tone 200>100 parts 3 # low\n\nsnapshot Far -6 900");
  const ClipRecipe& horn = book.Clips.at("Horn");
  EXPECT_TRUE(horn.Loops);
  EXPECT_EQ(horn.Level, -20);
  EXPECT_EQ(horn.Layers.at(0).Glide("tone").To, 100);
  EXPECT_EQ(book.Snapshots.at("Far").HighestTone, 900);
  for (const char* line : {"Horn", "Horn x", "Horn 1e9", "Horn 1 lop", "Horn 1; tune 3", "Horn 1; tone 3x",
                           "Horn 1; tone 3 fal 2", "Horn 1; pad", "Horn 1 level", "snapshot Far"}) {
    try {
      SoundBook::Read(std::string("\n") + line);
      ADD_FAILURE() << line;
    } catch (const FormatError& error) {
      EXPECT_TRUE(error.Message().starts_with("line 2: ")) << error.Message();
    }
  }
}
