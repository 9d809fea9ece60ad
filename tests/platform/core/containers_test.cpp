/*
 * Checks the containers that remember insertion order, a stable sort that tolerates bad
 * comparisons, the boxed value and the 128-bit hash. The map and set tests change a container step
 * by step and then compare its whole order, so a wrong position at an earlier step shows at the
 * end. The sort tests also cover comparisons that contradict themselves or throw.
 */
#include "platform/core/containers.h"

#include <gtest/gtest.h>

#include "platform/core/boxed.h"
#include "platform/core/hash128.h"

using namespace platform;

TEST(OrderedMap, KeepsTheOrderOfAdding) {
  OrderedMap<std::string, int> map{{"z", 1}, {"a", 2}};
  map["m"] = 3;
  map["z"] = 4;  // keeps its position
  // The address taken here is compared after a removal and a thousand insertions, so entries must
  // not move in memory when the map grows.
  int& kept = map.At("m");
  EXPECT_TRUE(map.Remove("a"));
  EXPECT_FALSE(map.Remove("a"));
  map.Add("a", 5);
  for (int i = 0; i < 1000; ++i) map[std::to_string(i)] = i;
  EXPECT_EQ(&kept, &map.At("m"));
  // The loop removes entries while it walks the keys, so the list being walked must not change
  // along with the map. Single digits match the second test and longer numbers the first, which
  // leaves the three letters.
  for (auto& key : map.Keys()) {
    if (key.size() > 1 || key[0] <= '9') map.Remove(key);
  }
  EXPECT_EQ(map.Keys(), (std::vector<std::string>{"z", "m", "a"}));
  EXPECT_THROW(map.At("q"), KeyNotFoundError);
  EXPECT_THROW(map.Add("a", 0), DuplicateKeyError);
  EXPECT_EQ(map.At("a"), 5);

  // The copy has its own values, so changing it leaves the moved map at 4. Moving leaves the
  // source empty.
  OrderedMap<std::string, int> copy = map, taken = std::move(map);
  copy.At("z") = 0;
  EXPECT_EQ(taken.At("z"), 4);
  EXPECT_TRUE(map.empty());
  map["new"] = 1;  // an empty map can be used again
  EXPECT_EQ(map.size(), 1u);
}

TEST(OrderedSet, KeepsTheOrderOfAdding) {
  // The second 3 is ignored, giving 3, 1, 2. Removing 3 and adding it again puts it last.
  OrderedSet<int> set{3, 1, 3, 2};
  EXPECT_FALSE(set.Add(1));
  set.Remove(3);
  set.Add(3);
  EXPECT_EQ(std::vector<int>(set.begin(), set.end()), (std::vector{1, 2, 3}));
}

TEST(SafeSort, IsStableAndTakesBothKindsOfComparison) {
  std::vector<std::pair<int, char>> list{{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}, {0, 'e'}};
  auto less = list;
  // A comparison may return an int whose sign gives the order, or a bool meaning less. Both must
  // give the same result, with equal numbers in their old order: b before d, a before c.
  SafeSort(list, [](auto& a, auto& b) { return a.first - b.first; });
  SafeSort(less, [](auto& a, auto& b) { return a.first < b.first; });
  EXPECT_EQ(list, less);
  EXPECT_EQ(list, (std::vector<std::pair<int, char>>{{0, 'e'}, {1, 'b'}, {1, 'd'}, {2, 'a'}, {2, 'c'}}));
}

TEST(SafeSort, SurvivesInconsistentComparisons) {
  std::vector<std::string> list;
  for (int i = 0; i < 500; ++i) list.push_back(std::to_string(i));
  auto before = list;
  // This comparison claims that both a < b and b < a, which would be undefined behaviour in
  // std::sort.
  SafeSort(list, [](auto&, auto&) { return true; });
  std::set<std::string> all(list.begin(), list.end());
  EXPECT_EQ(all.size(), 500u);  // no value is lost or doubled
  list = before;
  int calls = 0;
  // The comparison throws on its 701st call, in the middle of the sort. The error must reach the
  // caller and the list must keep its old order.
  EXPECT_THROW(SafeSort(list, [&](auto&, auto&) { return ++calls > 700 ? throw FormatError("") : true; }), FormatError);
  EXPECT_EQ(list, before);
}

TEST(Boxed, DistinguishesIdentityFromEquality) {
  // c shares the box of a, while b is a separate box with an equal value.
  Boxed a = 5, b = 5, c = a, text = "x", none;
  EXPECT_TRUE(a == b);
  EXPECT_FALSE(a.Same(b));
  EXPECT_TRUE(a.Same(c));
  EXPECT_EQ(a.Hash(), b.Hash());
  EXPECT_FALSE(a == Boxed(5.0f));  // a different type
  EXPECT_EQ(a.As<int>(), 5);
  EXPECT_EQ(text.As<std::string>(), "x");
  // As needs the exact type: an int is not widened to 64 bits, and an empty box has no type to
  // match.
  EXPECT_THROW(a.As<std::int64_t>(), InvalidCastError);
  EXPECT_THROW(none.As<int>(), InvalidCastError);
  EXPECT_EQ(none.ToText() + a.ToText() + text.ToText(), "5x");
  // Plain has no operator==, so its boxes are equal only when they are the same box, and its text
  // is the name of the type.
  struct Plain {};
  Boxed plain = Plain(), same = plain;
  EXPECT_TRUE(plain == same);
  EXPECT_FALSE(plain == Boxed(Plain()));
  EXPECT_EQ(plain.ToText(), "Plain");
}

TEST(Hash128, IsWrittenAsThirtyTwoDigits) {
  const std::string text = "00ff00000000000a123456789abcdef0";
  EXPECT_EQ(Hash128::Parse(text).ToText(), text);
  EXPECT_EQ(Hash128::Parse("00FF00000000000A123456789ABCDEF0").ToText(), text);
  EXPECT_EQ(Hash128::Parse(""), Hash128());
  // The bad texts are one that is too short, one with a digit outside 0-f, and one with a sign in
  // a text of the right length.
  for (auto bad : {"12", "00ff00000000000a123456789abcdefg", "-0ff00000000000a123456789abcdef0"}) {
    EXPECT_THROW(Hash128::Parse(bad), FormatError) << bad;
  }
}
