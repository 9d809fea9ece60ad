/*
 * Covers the gauges and bars of the battle display in one place: the segmented gauge, the two
 * health gauges, gauges that belong to entities, the two-layer bar and the track with both sides'
 * progress. The first tests use widgets of the panel, while the bar and the track are built by the
 * tests themselves. Most checks read anchors and fill amounts, which are shares from 0 to 1,
 * directly after a setter and without waiting for a frame.
 */
#include "battle/hud/gauges/delta_gauge.h"
#include "battle/hud/gauges/two_layer_bar.h"
#include "battle/hud/gauges/value_gauge.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/score/objective_bars.h"

namespace game {
namespace {

class GaugesTest : public HudTest {
 protected:
  BattleHudPanel& panel = Widget<BattleHudPanel>();
  IconHudGauge& gauge = *panel.SegmentGauge;

  // The animator records each write, so counting the writes of the change trigger gives the number
  // of blink steps so far. Callers compare two counts, because earlier writes remain in the
  // record.
  int Changes() const {
    int count = 0;
    for (auto& write : gauge.GetComponent<Animator>()->Writes()) count += write.Name == HudGauge::ChangeTrigger;
    return count;
  }
};

TEST_F(GaugesTest, SegmentsStandSideBySideAndFillInTurn) {
  GaugeSegmentStrip& strip = *gauge.MainStrip;  // 200 wide, with a gap of 2
  struct Case {
    float Max, Size;
    std::size_t Count;
  };
  for (auto [max, size, count] :
       {Case{10, 1, 10}, Case{10, 2.5f, 4}, Case{10, 3, 3}, Case{10, 0, 0}, Case{2e9f, 1, 300}, Case{4, 1, 4}}) {
    // The size is set before the maximum, and the count is checked after both. In the last case 4
    // / 1 gives the four segments, each a quarter of the strip, that the rest of the test reads.
    gauge.SetSegmentSize(size);
    gauge.SetMax(max);
    EXPECT_EQ(strip.Segments.size(), count) << size;
  }
  gauge.SetValue(2.4f);
  auto left = [&](int i) { return strip.Segments[i]->GetRectTransform()->AnchorMin().X; };
  auto right = [&](int i) { return strip.Segments[i]->GetRectTransform()->AnchorMax().X; };
  EXPECT_EQ(left(0), 0);
  // Half of the gap is 1 / 200 = 0.005, so the first segment ends at 0.25 - 0.005 and the next one
  // starts at 0.25 + 0.005. The outer edges of the strip lose nothing.
  EXPECT_FLOAT_EQ(right(0), 0.245f);
  EXPECT_FLOAT_EQ(left(1), 0.255f);
  EXPECT_FLOAT_EQ(right(1), 0.495f);
  // The third segment is 0.25 - 2 * 0.005 = 0.24 wide and filled to 0.4, so it ends at 0.505 +
  // 0.096 = 0.601. The fourth is empty and has no width.
  EXPECT_NEAR(right(2), 0.505f + 0.24f * 0.4f, 1e-5f);
  EXPECT_FLOAT_EQ(right(3), left(3));
  gauge.SetValue(9);
  EXPECT_EQ(right(3), 1);
  EXPECT_EQ(gauge.Value(), 4);
  // A maximum of 0 must give an empty strip and not a division by zero.
  gauge.SetMax(0);
  EXPECT_EQ(strip.Fill(), 0);
}

TEST_F(GaugesTest, BlinksAgainAfterItWasSwitchedOff) {
  gauge.StartBlink(false);
  // Deactivating the object ends the blink, and activating it does not resume it. The gauge must
  // notice this, or the next StartBlink would have no effect.
  gauge.GetGameObject()->SetActive(false);
  gauge.GetGameObject()->SetActive(true);
  EXPECT_FALSE(gauge.IsBlinking());
  gauge.StartBlink(false);
  EXPECT_TRUE(gauge.IsBlinking());
  gauge.StopBlink();
  int before = Changes();
  gauge.StartBlink(false);
  gauge.StartBlink(false);
  Run(0.9f);
  EXPECT_EQ(Changes(), before + 2);  // only one of them runs
}

TEST_F(GaugesTest, ALossShowsUntilItIsFinal) {
  auto mirror = panel.MainGaugeMirror->GetComponent<FillDeltaGauge>();
  FillDeltaGauge& health = *mirror;
  health.SetMax(100);
  health.SetValue(100);
  health.Refresh();
  // Neither step is final, so the second replaces the first: 70 - 100 = -30.
  health.SetValue(80);
  health.SetValue(70);  // both count from what is final
  EXPECT_FLOAT_EQ(health.Delta(), -30);
  EXPECT_FLOAT_EQ(health.MainFill->FillAmount(), 0.7f);
  EXPECT_EQ(health.DeltaFill->FillAmount(), 1);
  EXPECT_EQ(health.ValueText->Content(), "100 / 100");
  health.Refresh();
  EXPECT_EQ(health.ValueText->Content(), "70 / 100");
  health.SetValue(99.9f);
  EXPECT_EQ(health.ValueText->Content(), "99 / 100");  // a gain shows at once
  EXPECT_FLOAT_EQ(health.MainFill->FillAmount(), 0.7f);
  health.SetValue(250);
  EXPECT_FLOAT_EQ(health.Delta(), 30);
  health.SetValue(20);
  EXPECT_EQ(health.MainFill->Color(), DeltaGauge::LowColor);
  // The colour changes right above 20 of 100, and it follows the new value without a Refresh.
  health.SetValue(20.1f);
  EXPECT_EQ(health.MainFill->Color(), DeltaGauge::HealthyColor);
  health.SetMax(0);
  EXPECT_EQ(health.MainFill->FillAmount(), 0);
}

TEST_F(GaugesTest, AnEmptyScaleShowsNothing) {
  AnchorDeltaGauge& health = *panel.MainGauge;
  // No maximum has been set yet, so there is no share to show and both bars end at 0.
  health.SetValue(50);
  EXPECT_EQ(health.MainBar->GetRectTransform()->AnchorMax(), Vector2(0, 1));
  EXPECT_EQ(health.DeltaBar->GetRectTransform()->AnchorMax(), Vector2(0, 1));
  health.SetMax(100);
  health.SetValue(50);
  EXPECT_EQ(health.DeltaBar->GetRectTransform()->AnchorMax(), Vector2(0.5f, 1));
  health.Refresh();
  EXPECT_EQ(health.MainBar->GetRectTransform()->AnchorMax(), Vector2(0.5f, 1));
}

TEST_F(GaugesTest, WhatTheServerMeasuresHasAGaugeWhileItIsThere) {
  IEntity& base = Entity();
  base.AddComponentOf<GaugeValueComponent>([](auto& value) { value.Value = 0.25f; });
  const Ref<HudGauge> shown = base.GetComponentOf<GaugeViewComponent>().Gauge;
  EXPECT_EQ(shown->Value(), 0.25f);
  base.GetComponentOf<GaugeValueComponent>().Value = 3;
  Send<GaugeValueChangedEvent>(base);
  EXPECT_EQ(shown->Value(), 1);
  // Removing and adding the component within a frame must not keep the old gauge: its reference
  // becomes empty, and the new gauge starts at 0.
  base.RemoveComponentOf<GaugeValueComponent>();
  base.AddComponentOf<GaugeValueComponent>();  // in the same frame
  Frame();
  EXPECT_FALSE(shown);
  EXPECT_EQ(base.GetComponentOf<GaugeViewComponent>().Gauge->Value(), 0);
  World().DeleteEntity(base);
  Frame();
  EXPECT_FALSE(shown);
}

TEST_F(GaugesTest, TwoLayersOfABar) {
  auto bar = GameObject::Create("Bar", [](GameObject& object) {
               object.AddComponent<RectTransform>();
               object.AddComponent<TwoLayerBar>()->Build();
             })->GetComponent<TwoLayerBar>();
  bar->SetBase(0.3f);
  bar->SetGain(0.7f);
  EXPECT_FLOAT_EQ(bar->BaseFill->FillAmount(), 0.3f);
  EXPECT_FLOAT_EQ(bar->GainFill->FillAmount(), 0.7f);
  EXPECT_FLOAT_EQ(bar->GainWindowFill->FillAmount(), 0.7f);  // from the right
  EXPECT_EQ(bar->GainWindowFill->FillOrigin(), 1);
  // The window keeps its 0.7 when only the base changes.
  bar->SetBase(0);
  EXPECT_FLOAT_EQ(bar->GainWindowFill->FillAmount(), 0.7f);

  bar->GainContent->GetComponent<Image>()->SetColor(Color::Red);
  std::size_t before = bar->GetComponentsInChildren<Component>(true).size();
  // Build has already run when the object was created. Running it again must neither add
  // components nor reset the colour.
  bar->Build();
  EXPECT_EQ(bar->GetComponentsInChildren<Component>(true).size(), before);
  EXPECT_EQ(bar->GainContent->GetComponent<Image>()->Color(), Color::Red);
}

TEST_F(GaugesTest, BothSidesOnTheirWayToTheObjective) {
  auto track = GameObject::Create("Track", [](GameObject& object) {
                 auto bars = object.AddComponent<ObjectiveProgressBars>();
                 bars->Side2Marker = object.Child("2")->AddComponent<RectTransform>();
                 bars->Side1Marker = object.Child("1")->AddComponent<RectTransform>();
               })->GetComponent<ObjectiveProgressBars>();
  struct Case {
    float Share, Left, Right, Height;
  };
  // Side 2 moves from the left and side 1 from the right, so a share of 0.3 puts them at 0.3 and 1
  // - 0.3 = 0.7. Shares outside 0 to 1 are limited, and the height is 0 at both ends.
  for (auto [share, left, right, height] :
       {Case{0, 0, 1, 0}, Case{0.3f, 0.3f, 0.7f, -8.5f}, Case{1.5f, 1, 0, 0}, Case{-1, 0, 1, 0}}) {
    track->SetSide2Progress(share);
    track->SetSide1Progress(share);
    EXPECT_EQ(track->Side2Marker->AnchorMin(), Vector2(left, 0)) << share;
    EXPECT_EQ(track->Side1Marker->AnchorMax(), Vector2(right, 0)) << share;
    EXPECT_EQ(track->Side2Marker->AnchoredPosition(), Vector2(0, height)) << share;
  }
  track->SetSide1Progress(0.2f);
  track->SetSide2Progress(0.6f);
  // Later siblings are drawn over earlier ones, so index 1 of two is the front.
  EXPECT_EQ(track->Side2Marker->GetSiblingIndex(), 1);  // in front
  track->SetSide1Progress(0.7f);
  EXPECT_EQ(track->Side2Marker->GetSiblingIndex(), 1);
}

}  // namespace
}  // namespace game
