#pragma once

#include "framework/framework.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

class FillBar;

/// Shows how many levels of an item are used, and the progress to the next one.
class SlotCounterView : public Behaviour {
 public:
  static constexpr std::string_view CountTrigger = "Count";

  Ref<GameObject> PartA, PartB, PartC;
  Ref<Text> CountText, NextText;
  Ref<FillBar> CountFill;
  Ref<Text> ValueText;
  Ref<FillBar> ValueFill;
  Ref<Text> SpanText, TotalText;
  Ref<FillBar> SpanFill;
  Ref<GameObject> MoreIndicator;  // visible while the item can get another level
  Ref<Graphic> Marker, ExtraGraphic;
  Color CurrentColor = Color::White;
  bool FeatureOn = false, MoreWanted = false;
  std::int64_t Count = -1;  // negative if not set
  Color HighlightColor = Color::Yellow;
  FIELDS(Behaviour, PartA, PartB, PartC, CountText, NextText, CountFill, ValueText, ValueFill, SpanText, TotalText,
         SpanFill, MoreIndicator, Marker, ExtraGraphic, CurrentColor, FeatureOn, MoreWanted, Count, HighlightColor)

  bool IndicatorShown() const { return FeatureOn && MoreWanted; }
  void SetIndicator(bool value);
  void SetCountAnimated(std::int64_t count);
  void SetCount(std::int64_t count);
  void Refresh();
  void SetValue(std::int64_t value);
  void ShowSpan(int a, int b, int c);
  void HideParts() { ShowParts(false); }
  void ShowParts(bool on);
  void ShowPartsOn() { ShowParts(true); }
  void TakeHighlight();
  void ApplyColor();
  void Reset();

  void Start() override;
};

}  // namespace game
