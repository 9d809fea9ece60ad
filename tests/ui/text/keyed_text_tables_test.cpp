#include "ui/text/keyed_text_tables.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(KeyedTextTables, GetReadsTheChosenTableAndItsLineBreaks) {
  // The stored text holds a backslash and an n, which Get turns into a line break.
  KeyedTextTables texts{{{{"a", "first"}}, {{"a", "one\\ntwo"}}}};
  EXPECT_EQ(texts.Get("a", 1), "one\ntwo");
  EXPECT_EQ(texts.Get("b", 0), "");
}

}  // namespace
}  // namespace game
