#include "extras/services/math/cell_set.h"

#include <gtest/gtest.h>

using namespace game;

TEST(CellSet, MarksEachCellOnce) {
  CellSet cells(2, 100);
  EXPECT_TRUE(cells.TryMark({1, 1, 1}));
  EXPECT_FALSE(cells.TryMark({1.5f, 0.2f, 1.9f}));
  EXPECT_TRUE(cells.TryMark({3, 1, 1}));
  EXPECT_TRUE(cells.TryMark({1, 3, 1}));
  EXPECT_EQ(cells.KeyOf({3, 5, 7}), 1 + (2 + 3 * 100) * 100);
  EXPECT_EQ(CellSet(2, 0).KeyOf({3, 5, 7}), 0);
}
