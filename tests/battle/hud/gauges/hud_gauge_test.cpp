/*
 * Checks how the icon gauge divides its range into segments and how it blinks. Segment edges are
 * read back as anchors, which are shares of the strip's width, and blinks are counted from the
 * trigger writes recorded by the animator.
 */
#include "battle/hud/gauges/hud_gauge.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_test.h"

namespace game {
namespace {

class HudGaugeTest : public HudTest {
 protected:
  BattleHudPanel& panel = Widget<BattleHudPanel>();
  // Declared after panel because it is initialized from it.
  IconHudGauge& gauge = *panel.SegmentGauge;

  HudGaugeTest() { panel.SetGaugesActive(true); }

  int Changes() const {
    int count = 0;
    for (auto& write : gauge.GetComponent<Animator>()->Writes()) count += write.Name == HudGauge::ChangeTrigger;
    return count;
  }
};

TEST_F(HudGaugeTest, SegmentsFillOneAfterTheOther) {
  GaugeSegmentStrip& strip = *gauge.MainStrip;  // has a gap of 2
  struct Case {
    float Max, Size;
    std::size_t Count;
  };
  // A size of 3 gives only three segments for 10, a size of 0 gives none, and the count stops at
  // 300. The last case leaves four segments of size 1 for the checks below.
  for (auto [max, size, count] :
       {Case{10, 1, 10}, Case{10, 2.5f, 4}, Case{10, 3, 3}, Case{10, 0, 0}, Case{2e9f, 1, 300}, Case{4, 1, 4}}) {
    gauge.SetSegmentSize(size);
    gauge.SetMax(max);
    EXPECT_EQ(strip.Segments.size(), count) << size;
  }
  gauge.SetValue(2.4f);
  auto left = [&](int i) { return strip.Segments[i]->GetRectTransform()->AnchorMin().X; };
  auto right = [&](int i) { return strip.Segments[i]->GetRectTransform()->AnchorMax().X; };
  constexpr float half = 1 / 172.0f;  // half of the gap, in a bar with a width of 172
  EXPECT_EQ(left(0), 0);
  EXPECT_FLOAT_EQ(right(0), 0.25f - half);
  EXPECT_FLOAT_EQ(left(1), 0.25f + half);
  EXPECT_FLOAT_EQ(right(1), 0.5f - half);
  // Of 2.4, two segments are full and the third gets 0.4 of its width without the gaps.
  EXPECT_NEAR(right(2), 0.5f + half + (0.25f - 2 * half) * 0.4f, 1e-5f);
  EXPECT_FLOAT_EQ(right(3), left(3));
  gauge.SetValue(9);
  EXPECT_EQ(right(3), 1);
  EXPECT_EQ(gauge.Value(), 4);
  gauge.SetMax(0);
  EXPECT_EQ(strip.Fill(), 0);
}

TEST_F(HudGaugeTest, BlinksAgainAfterItWasDisabled) {
  gauge.StartBlink(false);
  gauge.GetGameObject()->SetActive(false);
  gauge.GetGameObject()->SetActive(true);
  EXPECT_FALSE(gauge.IsBlinking());
  gauge.StartBlink(false);
  EXPECT_TRUE(gauge.IsBlinking());
  gauge.StopBlink();
  int before = Changes();
  // Two blinks running side by side would write more than two triggers in this time.
  gauge.StartBlink(false);
  gauge.StartBlink(false);
  Run(0.9f);
  EXPECT_EQ(Changes(), before + 2);  // only one of the two blinks is running
}

}  // namespace
}  // namespace game
