/*
 * Checks number helpers, the random generator and values that are reset for each run, mostly at
 * limits where plain C++ would be undefined or would round differently. The random tests set a
 * seed first when they compare values, since the generator is shared state. ResetPerRun brings
 * PerRun values and the seed back to their defaults, and the last tests rely on that.
 */
#include <gtest/gtest.h>

#include <set>

#include "platform/core/errors.h"
#include "platform/core/mathf.h"
#include "platform/core/per_run.h"
#include "platform/core/random.h"
#include "platform/core/testing.h"

using namespace platform;

namespace {

constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
constexpr auto SmallestInt = std::numeric_limits<std::int32_t>::min();

PerRun<std::vector<int>> list;
PerRun<int> count = 7;

}  // namespace

TEST(Mathf, ClampComparesInOrder) {
  EXPECT_EQ(Mathf::Clamp(5, 0, 3), 3);
  EXPECT_EQ(Mathf::Clamp(1.0f, 4, 2), 4);  // the lower limit is checked first
  // NaN fails both comparisons and so passes through unchanged.
  EXPECT_TRUE(std::isnan(Mathf::Clamp01(NaN)));
}

TEST(Mathf, RoundsAndWrapsIntegers) {
  // Values are cut towards zero. What does not fit becomes the smallest int for Int32 and 0 for
  // Uint32, where a plain cast would be undefined. 2147483648 is too large for the first but fits
  // the second.
  struct {
    double Value;
    std::int32_t Int32;
    std::uint32_t Uint32;
  } cases[] = {{-1.9, -1, 0},          {2147483647.5, 2147483647, 2147483647}, {2147483648.0, SmallestInt, 2147483648u},
               {NaN, SmallestInt, 0},  {-2147483648.9, SmallestInt, 0},        {4294967296.0, SmallestInt, 0},
               {1e300, SmallestInt, 0}};
  for (auto& c : cases) {
    EXPECT_EQ(TruncToInt32(c.Value), c.Int32) << c.Value;
    EXPECT_EQ(TruncToUint32(c.Value), c.Uint32) << c.Value;
  }
  // 9.3e18 is above the largest 64-bit integer, about 9.22e18.
  EXPECT_EQ(TruncToInt64(9.3e18), std::numeric_limits<std::int64_t>::min());
  EXPECT_EQ(WrapAdd(2147483647, 1), SmallestInt);
  // The product is 2^32 + 65536, and dropping the high bits leaves 65536.
  EXPECT_EQ(WrapMul(65536, 65537), 65536);
  // Halves go to the even neighbour: 2.5 to 2, -3.5 to -4, and 0.125 to 0.12 at two decimals.
  EXPECT_EQ(Mathf::RoundToInt(2.5f), 2);
  EXPECT_EQ(Mathf::RoundToInt(-3.5f), -4);
  EXPECT_DOUBLE_EQ(Mathf::Round(0.125, 2), 0.12);
  EXPECT_EQ(Mathf::NextPowerOfTwo(0), 0);
  EXPECT_EQ(Mathf::NextPowerOfTwo(513), 1024);
}

TEST(Mathf, WrapsAnglesAndComparesWithTolerance) {
  // The short way from 350 to 10 is +20, so halfway is 360. The result is not wrapped back to 0.
  EXPECT_FLOAT_EQ(Mathf::LerpAngle(350, 10, 0.5f), 360);
  EXPECT_FLOAT_EQ(Mathf::Repeat(-30, 360), 330);
  // The tolerance grows with the values: 0.5 is small beside a million, but 0.00001 is too much
  // beside 1. Near 0 a fixed limit of 8 Epsilon applies, which itself no longer counts as equal.
  EXPECT_TRUE(Mathf::Approximately(1000000, 1000000.5f));
  EXPECT_FALSE(Mathf::Approximately(1, 1.00001f));
  EXPECT_TRUE(Mathf::Approximately(0, 7 * Mathf::Epsilon));
  EXPECT_FALSE(Mathf::Approximately(0, 8 * Mathf::Epsilon));
  EXPECT_NEAR(Mathf::LinearToGamma(Mathf::GammaToLinear(0.5f)), 0.5f, 1e-6f);
  EXPECT_NEAR(Mathf::GammaToLinear(0.5f), 0.21404f, 1e-5f);
}

TEST(Mathf, NoiseIsSmoothAndBounded) {
  float least = 1, most = 0;
  for (int i = 0; i < 20000; ++i) {
    float x = i * 0.013f - 50, y = i * 0.0071f, here = Mathf::PerlinNoise(x, y);
    // A step of 0.001 may change the noise by at most 0.01, so a jump at a cell border would fail.
    // x starts at -50 to cover negative cells too.
    EXPECT_NEAR(Mathf::PerlinNoise(x + 1e-3f, y), here, 0.01f);
    least = std::min(least, here), most = std::max(most, here);
  }
  EXPECT_GE(least, 0);
  EXPECT_LE(most, 1);
  EXPECT_GT(most - least, 0.6f);  // the values really change
}

TEST(Random, RepeatsAfterItsSeedIsSet) {
  Random::SetSeed(42);
  float first = Random::Value();
  int second = Random::Range(0, 1000);
  Random::SetSeed(42);
  EXPECT_EQ(Random::Value(), first);
  EXPECT_EQ(Random::Range(0, 1000), second);
  EXPECT_EQ(Random::Seed(), 42);
  Random::SetSeed(43);
  EXPECT_NE(Random::Value(), first);
}

TEST(Random, KeepsItsRanges) {
  std::set<int> seen;
  for (int i = 0; i < 2000; ++i) {
    seen.insert(Random::Range(-2, 3));
    EXPECT_NEAR(Random::OnUnitSphere().Magnitude(), 1, 1e-5f);
    EXPECT_LE(Random::InsideUnitCircle().Magnitude(), 1.00001f);
  }
  // The upper limit of an integer range is excluded: 3 is never drawn, and 2000 draws are enough
  // to meet the other five values.
  EXPECT_EQ(seen, (std::set{-2, -1, 0, 1, 2}));
  EXPECT_EQ(Random::Range(5, 5), 5);
  // No result is checked; the call has to get through a range whose width overflows an int.
  Random::Range(SmallestInt, 2147483647);  // the difference is too large for an int
}

TEST(Random, FollowsItsScript) {
  Random::SetSeed(1);
  float unscripted = Random::Value();
  Random::SetSeed(1);
  // Scripted values are used up before the generator continues. 0.5 in the range 10 to 20 gives 10
  // + 0.5 · 10 = 15.
  Random::Script({0.7, 0.5, 0.99999999999});
  EXPECT_EQ(Random::Value(), 0.7f);
  EXPECT_EQ(Random::Range(10, 20), 15);
  // As a float, 0.99999999999 would round to 1, but Value must stay below 1.
  EXPECT_LT(Random::Value(), 1);
  // Scripted draws do not advance the generator, so this is still the first value of seed 1.
  EXPECT_EQ(Random::Value(), unscripted);
  EXPECT_THROW(Random::Script({1}), ArgumentRangeError);
}

TEST(PerRun, EachRunStartsWithDefaultValues) {
  list->push_back(1);
  count = 8;
  EXPECT_EQ(count, 8);
  Random::SetSeed(99);
  ResetPerRun();
  EXPECT_TRUE(list->empty());
  EXPECT_EQ(count, 7);
  EXPECT_EQ(Random::Seed(), 1);
}

TEST(PerRun, ValuesCanUseOtherValuesInTheirDestructor) {
  struct Leaver {
    ~Leaver() { count = 100; }
  };
  static PerRun<Leaver> leaver;
  // Get creates the value, so that there is a destructor to run at the reset.
  leaver.Get();
  ResetPerRun();
  // The destructor of Leaver sets count to 100 during the reset, and that write must not survive
  // into the next run.
  EXPECT_EQ(count, 7);
}
