/*
 * Lays out four cards at two row widths and compares their places and the total height as one
 * text.
 */
#include "ui/layout/wrapping_row.h"

#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct WrappedRows : MenuViews {};

TEST_F(WrappedRows, ANewLineStartsBelowTheHighestChild) {
  const auto row = world.Add("Cards", [](GameObject& object) {
    object.AddComponent<WrappingRow>()->Spacing = 10;
    for (const Vector2& size : {Vector2{100, 50}, {100, 80}, {100, 50}, {300, 20}}) {
      Ui::Child(object, "Card", [&](GameObject& card) { BoxLayout::KeepSize(card, size); });
    }
  });
  const auto rect = row->GetComponent<RectTransform>();
  auto places = [&](float width) {
    rect->SetSizeDelta({width, 400});
    // Rebuilds the layout at once, since no frame runs before the places are read.
    LayoutRebuilder::ForceRebuildLayoutImmediate(rect);
    std::string places;
    for (const auto& card : row->GetTransform()->Children()) {
      const auto child = card->GetComponent<RectTransform>();
      const Vector2 corner = child->OffsetMin();
      // OffsetMin is the lower corner with y pointing up, so this gives the distance of the card's
      // top edge from the top of the row.
      places += FormatText("{0},{1} ", corner.X, -corner.Y - child->Rect().Height);
    }
    return places + FormatNumber(LayoutUtility::GetPreferredHeight(rect));
  };
  // Two cards fit exactly, 100 + 10 + 100. The next lines start at 80 + 10 = 90 and 90 + 50 + 10 =
  // 150, and the total is 150 + 20 = 170.
  EXPECT_EQ(places(210), "0,0 110,0 0,90 0,150 170") << "a child that is wider than the row gets its own line";
  EXPECT_EQ(places(320), "0,0 110,0 220,0 0,90 110");
}

}  // namespace
}  // namespace game
