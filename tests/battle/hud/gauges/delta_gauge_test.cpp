/*
 * Drives the health gauges of the panel and checks how a change passes from pending to final.
 * SetValue starts a change against the last final value, and Refresh or enough running time makes
 * it final. Losses and gains move the bars and the number at different moments, so both directions
 * are tested.
 */
#include "battle/hud/gauges/delta_gauge.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_test.h"

namespace game {
namespace {

class DeltaGaugeTest : public HudTest {
 protected:
  DeltaGaugeTest() { panel.SetGaugesActive(true); }

  BattleHudPanel& panel = Widget<BattleHudPanel>();
};

TEST_F(DeltaGaugeTest, LossIsHighlightedUntilItIsFinal) {
  auto mirror = panel.MainGaugeMirror->GetComponent<FillDeltaGauge>();
  FillDeltaGauge& health = *mirror;
  health.SetMax(100);
  health.SetValue(100);
  health.Refresh();
  // The last Refresh made 100 final, so the delta is 70 - 100 = -30 and not the -10 of the second
  // step. The delta fill stays at the old 100 / 100 = 1.
  health.SetValue(80);
  health.SetValue(70);  // both changes start from the last final value
  EXPECT_FLOAT_EQ(health.Delta(), -30);
  EXPECT_FLOAT_EQ(health.MainFill->FillAmount(), 0.7f);
  EXPECT_EQ(health.DeltaFill->FillAmount(), 1);
  EXPECT_EQ(health.ValueText->Content(), "100 / 100");
  health.Refresh();
  EXPECT_EQ(health.ValueText->Content(), "70 / 100");
  health.SetValue(99.9f);
  EXPECT_EQ(health.ValueText->Content(), "99 / 100");  // a gain changes the number immediately
  EXPECT_FLOAT_EQ(health.MainFill->FillAmount(), 0.7f);
  // The value is limited to the maximum, which gives a delta of 100 - 70 = 30.
  health.SetValue(250);
  EXPECT_FLOAT_EQ(health.Delta(), 30);
  // Exactly 20 of 100 still counts as low.
  health.SetValue(20);
  EXPECT_EQ(health.MainFill->Color(), DeltaGauge::LowColor);
  health.SetValue(20.1f);
  EXPECT_EQ(health.MainFill->Color(), DeltaGauge::HealthyColor);
  health.SetMax(0);
  EXPECT_EQ(health.MainFill->FillAmount(), 0);
}

TEST_F(DeltaGaugeTest, LossIsHighlightedOnlyForAMoment) {
  AnchorDeltaGauge& health = *panel.MainGauge;
  const auto isSeen = [&] { return health.DeltaBar->GetGameObject()->ActiveSelf(); };
  health.SetMax(100);
  health.SetValue(100);
  Run(1);
  EXPECT_FALSE(isSeen());
  health.SetValue(40);
  Run(0.1f);
  EXPECT_TRUE(isSeen());
  Run(1);
  EXPECT_FALSE(isSeen());
}

TEST_F(DeltaGaugeTest, NumberUpdatesDuringContinuousFire) {
  AnchorDeltaGauge& health = *panel.MainGauge;
  health.SetMax(1000);
  health.SetValue(1000);
  Run(1);
  // The hits end at 800. A bound of 870 requires the gauge to keep up while hits arrive every 0.1
  // s, without waiting for a pause.
  for (int hit = 1; hit <= 20; ++hit) {
    health.SetValue(1000 - 10.0f * hit);
    Run(0.1f);
  }
  EXPECT_LT(health.Value(), 870);
  Run(1);
  EXPECT_EQ(health.ValueText->Content(), "800 / 1,000");
  EXPECT_FALSE(health.DeltaBar->GetGameObject()->ActiveSelf());
}

TEST_F(DeltaGaugeTest, GaugeWithoutAMaximumIsEmpty) {
  AnchorDeltaGauge& health = *panel.MainGauge;
  health.SetValue(50);
  EXPECT_EQ(health.MainBar->GetRectTransform()->AnchorMax(), Vector2(0, 1));
  EXPECT_EQ(health.DeltaBar->GetRectTransform()->AnchorMax(), Vector2(0, 1));
  // For a gain the delta bar moves to 50 / 100 at once, and the main bar follows on Refresh.
  health.SetMax(100);
  health.SetValue(50);
  EXPECT_EQ(health.DeltaBar->GetRectTransform()->AnchorMax(), Vector2(0.5f, 1));
  health.Refresh();
  EXPECT_EQ(health.MainBar->GetRectTransform()->AnchorMax(), Vector2(0.5f, 1));
}

}  // namespace
}  // namespace game
