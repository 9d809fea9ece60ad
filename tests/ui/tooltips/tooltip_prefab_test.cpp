#include "ui/tooltips/tooltip_prefab.h"

#include "ui/building/ui_tree.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct TooltipPrefab : SmallViews {};

TEST_F(TooltipPrefab, ATooltipIsAsWideAsItsText) {
  auto presenter = BuildTooltip(*Ui::Child(*world.Canvas, "Tooltip"));
  presenter->ShowAt({100, 100, 0}, std::string("Hi"), {}, false);
  const float narrow = presenter->View->GetComponent<RectTransform>()->Rect().Width;
  EXPECT_GT(narrow, 5);
  EXPECT_LT(narrow, 100);
  presenter->ShowAt({100, 100, 0}, std::string(500, 'x'), {}, false);
  EXPECT_EQ(presenter->View->GetComponent<RectTransform>()->Rect().Width, presenter->View->MaxWidth);
}

}  // namespace
}  // namespace game
