/*
 * Draws quantities as strips of segments whose right anchors move with the fill. A gauge divides
 * its maximum by the segment size to get the number of segments, lets its child strips build them,
 * and passes its share of the maximum to SetFill in Refresh. Built segments have their full width
 * until the next SetFill. The maximum has to be set before a value, because segmented gauges clamp
 * to it and it starts at 0.
 */
#include "battle/hud/gauges/hud_gauge.h"

namespace game {

// Two neighbours each give up half of the gap, here as a fraction of the width. With a gap of 2, a
// width of 200 and 4 segments, segment 0 ends at 0.245 and segment 1 starts at 0.255. The outer
// edges of the strip lose nothing.
float GaugeSegmentStrip::HalfGap() const {
  float width = GetComponent<RectTransform>()->Rect().Width;
  return width > 0 ? Gap / width * 0.5f : 0;
}
float GaugeSegmentStrip::LeftEdge(int segment) const {
  return static_cast<float>(segment) / static_cast<float>(Count) + (segment > 0 ? HalfGap() : 0);
}
float GaugeSegmentStrip::RightEdge(int segment) const {
  return static_cast<float>(segment + 1) / static_cast<float>(Count) - (segment < Count - 1 ? HalfGap() : 0);
}

void GaugeSegmentStrip::Build() {
  Clear();
  for (int i = 0; i < Count; ++i) {
    auto segment = Instantiate(SegmentPrefab, GetTransform());
    auto rect = segment->GetRectTransform();
    rect->SetAnchorMin({LeftEdge(i), 0});
    rect->SetAnchorMax({RightEdge(i), 1});
    rect->SetOffsetMax({0, 0});
    rect->SetOffsetMin({0, 0});
    segment->GetGameObject()->SetActive(true);
    Segments.push_back(segment);
  }
}

void GaugeSegmentStrip::SetFill(float fraction) {
  fill = fraction;
  float count = static_cast<float>(Segments.size());
  for (int i = 0; i < static_cast<int>(Segments.size()); ++i) {
    // Scales the fill to whole segments: 0.6 of 4 segments is 2.4, so their shares are 1, 1, 0.4
    // and 0.
    float share = Mathf::Clamp01(fraction * count - static_cast<float>(i));
    float left = LeftEdge(i);
    Segments[i]->GetRectTransform()->SetAnchorMax({left + (RightEdge(i) - left) * share, 1});
  }
}

void GaugeSegmentStrip::Clear() {
  // Forgetting the applied colour lets the next SyncColor paint the segments that replace these.
  appliedColor = Color::Clear;
  for (auto& segment : Segments) {
    if (segment) DestroyImmediate(segment->GetGameObject());
  }
  Segments.clear();
}

void GaugeSegmentStrip::SyncColor() {
  if (Color == appliedColor) return;
  for (auto& segment : Segments) {
    appliedColor = Color;
    segment->SetColor(Color);
  }
}

const std::vector<Ref<GaugeSegmentStrip>>& HudGauge::Fills() {
  // The search is repeated until it finds a strip. After that the list is kept, so strips added
  // later are not noticed.
  if (fills.empty()) fills = GetComponentsInChildren<GaugeSegmentStrip>(true);
  return fills;
}

void HudGauge::SetMax(float amount) {
  if (amount == max) return;
  max = amount;
  RebuildSegments();
  // Has to come after the rebuild, because it gives the new segments their fill.
  Refresh();
}

void HudGauge::RebuildSegments() {
  float size = SegmentSize();
  for (auto& strip : Fills()) {
    // A remainder gets no segment: a maximum of 10 with a size of 3 gives 3 segments. Size 0, the
    // default of HudGauge, leaves the strip empty.
    strip->Count = size > 0 ? std::min(TruncToInt32(max / size), GaugeSegmentStrip::MaxCount) : 0;
    strip->Build();
  }
}

void HudGauge::Animate(const Component& gauge, bool isReady, std::string_view trigger) {
  auto animator = gauge.GetComponent<Animator>();
  if (!animator->IsActiveAndEnabled()) return;
  // The flag goes first, so that it is up to date when the trigger starts a transition.
  animator->SetBool(ReadyFlag, isReady);
  animator->SetTrigger(trigger);
}

void SegmentedHudGauge::SetValue(float amount) {
  value = Clamp(amount);
  Refresh();
}

void SegmentedHudGauge::SetSegmentSize(float size) {
  if (size == segmentSize) return;
  segmentSize = size;
  RebuildSegments();
}

// While the gauge blinks, another call has no effect, even with a different isReady. The routine
// does not end by itself, so StopBlink has to come first.
void SegmentedHudGauge::StartBlink(bool isReady) {
  if (!IsBlinking()) blinking = StartCoroutine(BlinkRoutine(isReady));
}
void SegmentedHudGauge::StopBlink() {
  StopCoroutine(blinking);
  blinking = {};
}
Routine SegmentedHudGauge::BlinkRoutine(bool isReady) {
  while (true) {
    ShowState(*this, isReady);
    co_await Seconds(0.5f);
  }
}

void IconHudGauge::Refresh() {
  MainStrip->SetFill(Share(Value()));
  float fill = MainStrip->Fill();
  // The remainder starts where the main fill ends: with a width of 200 and a fill of 0.3, it moves
  // to 60 and is filled to 0.7.
  auto remainder = RemainderStrip->GetComponent<RectTransform>();
  float width = MainStrip->GetComponent<RectTransform>()->Rect().Width;
  remainder->SetAnchoredPosition({width * fill, remainder->AnchoredPosition().Y});
  RemainderStrip->SetFill(1 - fill);
  EchoStripA->SetFill(fill);
  EchoStripB->SetFill(fill);
}

void LinkedHudGauge::Refresh() {
  MainStrip->SetFill(Share(Value()));
  EchoStripA->SetFill(MainStrip->Fill());
  EchoStripB->SetFill(MainStrip->Fill());
  LinkedGauge->SetValue(MainStrip->Fill());
}

}  // namespace game
