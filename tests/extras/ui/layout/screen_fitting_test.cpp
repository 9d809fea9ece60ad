/*
 * Puts a square and a scaler on one widget and checks both at two screen widths on either side of
 * the scaler's limit.
 */
#include "extras/ui/layout/screen_fitting.h"

#include <gtest/gtest.h>

#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/rect_transform.h"

namespace game {
namespace {

TEST(ScreenFitting, SmallWidgetsFitTheScreen) {
  Runtime runtime;
  // A width of 1280 still counts as narrow and 1281 doesn't. The side is 400 both times, the
  // screen's height and its shorter edge.
  for (auto [width, side, scale] : {std::tuple(1280, 400.0f, 0.5f), {1281, 400.0f, 1.0f}}) {
    Resize(width, 400);
    auto object = GameObject::Create("Widget", [](GameObject& widget) {
      widget.AddComponent<RectTransform>();
      widget.AddComponent<ScreenFitSquare>();
      auto scaler = widget.AddComponent<NarrowScreenScaler>();
      scaler->Targets = {&widget};
      scaler->Scale = Vector3::One * 0.5f;
    });
    runtime.Frame(0.01f);
    EXPECT_EQ(object->GetComponent<RectTransform>()->SizeDelta(), Vector2(side, side));
    EXPECT_EQ(object->GetTransform()->LocalScale().X, scale);
  }
}

}  // namespace
}  // namespace game
