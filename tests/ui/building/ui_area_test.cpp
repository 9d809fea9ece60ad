/*
 * Cuts strips from a UiArea one after another and compares where each part lands in its parent. A
 * cut returns the strip and shrinks the area it was taken from, so the order of the calls matters
 * and each expected number builds on the cuts before it. Inset, SplitAt, Halves and Middle leave
 * the area as it is.
 */
#include "ui/building/ui_area.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "ui/building/ui_tree.h"

using namespace game;

namespace {

// Adds a real child for the area and measures it from the parent's lower left corner. Corner 0 is
// the lower left and corner 2 the upper right, with y pointing up.
std::string PlaceIn(GameObject& parent, const UiArea& area) {
  const auto rectangle = area.Add(parent, "Part").GetComponent<RectTransform>();
  const auto corners = rectangle->GetWorldCorners();
  const Vector3 origin = parent.GetComponent<RectTransform>()->GetWorldCorners()[0];
  const Vector3 low = corners[0] - origin, high = corners[2] - origin;
  return FormatText("{0} {1} to {2} {3}", low.X, low.Y, high.X, high.Y);
}

}  // namespace

TEST(UiArea, CuttingAStripShrinksTheRemainingArea) {
  Runtime runtime;
  const Ref<GameObject> screen = Ui::Prefab("Screen", [](GameObject&) {});
  for (const Vector2 size : {Vector2{1000, 600}, {800, 500}}) {  // the areas must follow the size of the parent
    Ui::Place(*screen, {0, 0}, {0, 0}, size);
    UiArea rest;
    // With a height of 600 the strip covers 536 to 600, and the gap of 8 leaves the rest ending at
    // 528.
    EXPECT_EQ(PlaceIn(*screen, rest.CutTop(64, 8)), FormatText("0 {0} to {1} {2}", size.Y - 64, size.X, size.Y));
    EXPECT_EQ(PlaceIn(*screen, rest.CutBottom(40)), FormatText("0 0 to {0} 40", size.X));
    rest = rest.Inset(32, 0);
    EXPECT_EQ(PlaceIn(*screen, rest.CutRight(200, 24)),
              FormatText("{0} 40 to {1} {2}", size.X - 232, size.X - 32, size.Y - 72));
    EXPECT_EQ(PlaceIn(*screen, rest.CutLeft(100)), FormatText("32 40 to 132 {0}", size.Y - 72));
    const auto [narrow, wide] = rest.SplitAt(0.25f, 8);
    // For a width of 1000 the rest spans 132 to 744, so width is 612 and border 285. The gap of 8
    // is shared: the parts end at 281 and begin at 289.
    const float width = size.X - 256 - 132, border = 132 + width / 4;
    EXPECT_EQ(PlaceIn(*screen, narrow), FormatText("132 40 to {0} {1}", border - 4, size.Y - 72));
    EXPECT_EQ(PlaceIn(*screen, wide), FormatText("{0} 40 to {1} {2}", border + 4, size.X - 256, size.Y - 72));
    const float middle = (132 + size.X - 256) / 2;
    const auto [left, right] = rest.Halves(24);
    EXPECT_EQ(PlaceIn(*screen, left), FormatText("132 40 to {0} {1}", middle - 12, size.Y - 72));
    EXPECT_EQ(PlaceIn(*screen, right), FormatText("{0} 40 to {1} {2}", middle + 12, size.X - 256, size.Y - 72));
    EXPECT_EQ(PlaceIn(*screen, rest.Middle(50)),
              FormatText("{0} 40 to {1} {2}", middle - 25, middle + 25, size.Y - 72));
  }
}
