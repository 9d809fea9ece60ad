/*
 * Checks how a segmented bar spreads one value over its segments, and how the level values of
 * slots add up to a total and to a fraction of the highest possible total.
 */
#include "menus/upgrades/stats/stat_bars.h"

#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;
namespace {

using testing::FloatNear;

using testing::Pointwise;

class StatBars : public ModuleTest {};

TEST_F(StatBars, ABarFillsSegmentBySegment) {
  const auto bar = Make([](GameObject& object) { return AddSegmentedBar(object, "Bar"); });
  auto fills = [&](float value) {
    bar->SetValue(value);
    std::vector<float> amounts;
    for (const auto& segment : bar->Segments) amounts.push_back(segment->FillAmount());
    return amounts;
  };
  // The value is scaled to four segments: 0.3 * 4 = 1.2, which fills the first and a fifth of the
  // second.
  EXPECT_THAT(fills(0.3f), Pointwise(FloatNear(1e-5f), {1.0f, 0.2f, 0.0f, 0.0f}));
  EXPECT_THAT(fills(NAN), testing::Each(1));
  fills(-1);
  EXPECT_FALSE(IsActive(bar));
}

TEST(Stats, TheFractionIsRelativeToTheHighestTotalOfAllSlots) {
  SlotLevelTable table;
  table.Rows = {{1, 2, 3, 4, 5}, {7, 10}};
  EXPECT_EQ(StatBarView::Total({{0, 7}, {1, 0}, {1, -1}}, table), 19);
  // The levels are worth 5 and 10. Two slots at the table's highest value, 10, give 20, and 15 /
  // 20 = 0.75.
  EXPECT_EQ(StatBarView::Fraction({{0, 4}, {1, 1}}, 2, table), 0.75f);
  EXPECT_EQ(StatBarView::Fraction({{0, 0}}, 0, table), INFINITY);
  EXPECT_EQ(StatBarView::Total({{2, 0}, {-1, 0}, {1, 1}}, table), 10)
      << "the table has no row for the first two modules";
  table.Rows = {{INT32_MAX}};
  EXPECT_EQ(StatBarView::Total({{0, 0}, {0, 0}}, table), -2);
  EXPECT_EQ(StatBarView::Fraction({}, 2, table), -1);
  EXPECT_EQ(StatBarView::Fraction({{0, 0}}, 2, {}), -1);
}

}  // namespace
