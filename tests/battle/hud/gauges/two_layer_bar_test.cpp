/*
 * Checks the fill amounts of a bar with a base and a gain, and that building it twice is harmless
 * to its content.
 */
#include "battle/hud/gauges/two_layer_bar.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using TwoLayerBarTest = HudTest;

TEST_F(TwoLayerBarTest, GainStartsAtTheEndOfTheBase) {
  auto bar = GameObject::Create("Bar", [](GameObject& object) {
               object.AddComponent<RectTransform>();
               object.AddComponent<TwoLayerBar>()->Build();
             })->GetComponent<TwoLayerBar>();
  bar->SetBase(0.3f);
  bar->SetGain(0.7f);
  EXPECT_FLOAT_EQ(bar->BaseFill->FillAmount(), 0.3f);
  EXPECT_FLOAT_EQ(bar->GainFill->FillAmount(), 0.7f);
  // A fill of 0.7 from the right begins at 0.3, where the base ends.
  EXPECT_FLOAT_EQ(bar->GainWindowFill->FillAmount(), 0.7f);  // fills from the right
  EXPECT_EQ(bar->GainWindowFill->FillOrigin(), 1);
  // A new base alone does not move the window.
  bar->SetBase(0);
  EXPECT_FLOAT_EQ(bar->GainWindowFill->FillAmount(), 0.7f);

  bar->GainContent->GetComponent<Image>()->SetColor(Color::Red);
  std::size_t before = bar->GetComponentsInChildren<Component>(true).size();
  // A second Build must reuse the existing parts, so neither the component count nor the changed
  // colour may differ.
  bar->Build();
  EXPECT_EQ(bar->GetComponentsInChildren<Component>(true).size(), before);
  EXPECT_EQ(bar->GainContent->GetComponent<Image>()->Color(), Color::Red);
}

}  // namespace
}  // namespace game
