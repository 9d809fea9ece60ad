/*
 * Checks the number helpers with plain values: layer masks, operations on single bits of an int,
 * and integer ranges. A range text names the first and the last number, while the range object
 * holds a start and a length, so the expected values differ from the texts they belong to.
 */
#include <gtest/gtest.h>

#include "services/math/game_layers.h"
#include "services/math/int_range.h"

using namespace game;

TEST(GameLayers, EachMaskHasItsLayers) {
  auto layers = [](int mask) {
    std::vector<int> found;
    for (int i = 0; i < 32; ++i) {
      // The shift binds tighter than the &, so this tests bit i of the mask.
      if (mask >> i & 1) found.push_back(i);
    }
    return found;
  };
  const std::vector<int> expected[] = {{11},     {23}, {20},         {11, 23}, {11, 20},     {11},     {11, 23},
                                       {18, 23}, {18}, {18, 23, 24}, {18, 24}, {11, 18, 24}, {22, 23}, {11, 20}};
  // Row i belongs to mask i, so a new mask needs its row at the same place in the table.
  for (std::size_t i = 0; i < GameLayerMasks.size(); ++i) EXPECT_EQ(layers(GameLayerMasks[i]), expected[i]) << i;
  EXPECT_EQ(GameLayers[22], 30);
  EXPECT_EQ(GameLayers[24], 2);
}

TEST(BitMask, HasThirtyTwoBits) {
  // Bit 31 is the sign bit, so setting it alone gives the smallest int.
  EXPECT_EQ(BitMask::Set(0, 31), std::numeric_limits<int>::min());
  EXPECT_EQ(BitMask::Clear(BitMask::Set(0, 31), 31), 0);
  // 7 is binary 111; without bits 0 and 2 it is 010, which is 2.
  EXPECT_EQ(BitMask::ClearAll(7, {0, 2}), 2);
  EXPECT_THROW(BitMask::Set(0, 32), BitIndexException);
  EXPECT_THROW(BitMask::FromBits({1, -1}), BitIndexException);
}

TEST(IntRange, IsReadFromTexts) {
  // The length is last - first + 1, so "3-7" gives 5. For "7-3" that would be -3, which becomes 0
  // while the start stays 7.
  const std::pair<const char*, IntRange> cases[] = {{"3-7", {3, 5}},  {"[3-7]", {3, 5}}, {"7-3", {7, 0}},
                                                    {"-3-7", {0, 0}}, {"5", {0, 0}},     {"5--3", {5, 0}}};
  for (auto& [text, range] : cases) EXPECT_EQ(IntRange::Parse(text), range) << text;
  EXPECT_THROW(IntRange::Parse("3-x"), FormatError);
  EXPECT_THROW(IntRange::Parse("3-9999999999"), OverflowError);
  EXPECT_EQ(IntRange::Parse((IntRange{3, 5}).ToText()), (IntRange{3, 5}));
  // The negative first number is raised to 0, which leaves 0, 1 and 2.
  EXPECT_EQ(IntRange::FromFirstLast(-4, 2), (IntRange{0, 3}));
}

TEST(IntRange, IntersectsAndSubtractsOtherRanges) {
  EXPECT_FALSE((IntRange{5, 0}).Contains(5));
  EXPECT_TRUE((IntRange{5, 1}).Contains(5));
  EXPECT_EQ((IntRange{0, 5}).Intersect({10, 5}), (IntRange{10, 0}));
  EXPECT_EQ((IntRange{0, 10}).Intersect({3, 4}), (IntRange{3, 4}));
  EXPECT_EQ(std::hash<IntRange>()({1, 0}), 397u);

  struct Case {
    IntRange First, Second, FirstBefore, FirstAfter, SecondBefore, SecondAfter;
  };
  // In the first case 3 to 6 is cut out of 0 to 9, which leaves 0 to 2 before it, {0, 3}, and 7 to
  // 9 after it, {7, 3}. Parts that do not exist are expected as the default range.
  const Case cases[] = {{{0, 10}, {3, 4}, {0, 3}, {7, 3}, {}, {}},
                        {{0, 5}, {10, 5}, {0, 5}, {}, {}, {10, 5}},
                        {{10, 5}, {0, 5}, {}, {10, 5}, {0, 5}, {}},
                        {{0, 5}, {0, 5}, {}, {}, {}, {}}};
  for (const Case& c : cases) {
    IntRange parts[4];
    c.First.Differences(c.Second, parts[0], parts[1], parts[2], parts[3]);
    EXPECT_EQ(parts[0], c.FirstBefore);
    EXPECT_EQ(parts[1], c.FirstAfter);
    EXPECT_EQ(parts[2], c.SecondBefore);
    EXPECT_EQ(parts[3], c.SecondAfter);
  }
}
