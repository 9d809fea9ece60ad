/*
 * Pins down how the records compare, hash and turn into text.
 */
#include "extras/ui/lists/entry_records.h"

#include <gtest/gtest.h>

#include <unordered_set>

using namespace game;

TEST(EntryRecords, EqualityUsesKeyAndValueButSortingOnlyTheKey) {
  const KeyedValue one{"a", 1}, other{"a", 2}, next{"b", 0};
  EXPECT_EQ(one.CompareTo(other), 0);
  EXPECT_LT(one.CompareTo(next), 0);
  EXPECT_GT(next.CompareTo(one), 0);
  const std::unordered_set<KeyedValue> known{one, next};
  // The set looks at the value too: {"a", 2} is missing although it sorts level with {"a", 1}.
  EXPECT_TRUE(known.contains({"a", 1}));
  EXPECT_FALSE(known.contains(other));
}

TEST(EntryRecords, TheTextOmitsTheSeventhValue) {
  EntryRecord record;
  // No other number set here contains the digit 7, so a 7 in the text could only come from Value7.
  record.Value6 = 6, record.Value7 = 7, record.Value8 = 8, record.Number = 12;
  const std::string text = record.ToText();
  EXPECT_NE(text.find(" 6 ["), std::string::npos) << text;
  EXPECT_EQ(text.find('7'), std::string::npos) << text;
  EXPECT_TRUE(text.ends_with("(12)")) << text;
}
