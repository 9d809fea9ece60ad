/*
 * Checks the tooltip made by BuildTooltip: it fits its width to the text up to a limit, and
 * catches the pointer only when its content has a control.
 */
#include "ui/tooltips/tooltip_prefab.h"

#include "platform/ui/canvas_group.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct TooltipPrefab : SmallViews {};

// Ignores its data, so the prefabs below differ only in the parts added to them.
struct PlainContent : Behaviour, ITooltipContent {
  FIELDS(Behaviour)
  void SetContent(const Boxed&) override {}
};

TEST_F(TooltipPrefab, ATooltipIsAsWideAsItsText) {
  auto presenter = BuildTooltip(*Ui::Child(*world.Canvas, "Tooltip"));
  presenter->ShowAt({100, 100, 0}, std::string("Hi"), {}, false);
  const float narrow = presenter->View->GetComponent<RectTransform>()->Rect().Width;
  EXPECT_GT(narrow, 5);
  EXPECT_LT(narrow, 100);
  // 500 characters are far wider than the limit, so the width must stop exactly at MaxWidth.
  presenter->ShowAt({100, 100, 0}, std::string(500, 'x'), {}, false);
  EXPECT_EQ(presenter->View->GetComponent<RectTransform>()->Rect().Width, presenter->View->MaxWidth);
}

TEST_F(TooltipPrefab, OnlyATooltipWithControlsCatchesThePointer) {
  auto presenter = BuildTooltip(*Ui::Child(*world.Canvas, "Tooltip"));
  const auto catches = [&](std::string_view prefab, const GameObject::Build& addParts) {
    presenter->ShowAt({}, {}, Ui::Prefab(prefab, [&](GameObject& content) {
                        content.AddComponent<PlainContent>();
                        addParts(content);
                      }));
    return presenter->View->GetComponent<CanvasGroup>()->BlocksRaycasts;
  };
  EXPECT_TRUE(catches("Menu", [](GameObject& menu) { Ui::AddButton(menu, "Copy"); }));
  // The slider only displays a value here. It must not count as a control, or the tooltip would
  // catch the pointer for nothing.
  EXPECT_FALSE(catches("Item", [](GameObject& item) { FillBar::AddSlider(item, "Armour"); }));
}

}  // namespace
}  // namespace game
