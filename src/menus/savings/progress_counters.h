#pragma once

#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Image;
class Slider;
class Text;
}  // namespace platform

namespace game {

class FillBar;

/// The progress of something that ends at a moment of the game clock: a percentage, a fill and the time that is left.
class TimedProgressView : public Behaviour {
 public:
  Ref<GameObject> RunningPart, OtherPart;  // the first has the text of the percentage
  Ref<Text> RemainingLabel, RemainingMirror;
  LocalizedKey CaptionKey;
  Ref<Image> Fill;
  FIELDS(Behaviour, RunningPart, OtherPart, RemainingLabel, RemainingMirror, CaptionKey, Fill)

  GameTime EndTime;
  float Duration = 0;  // seconds

  using Behaviour::Start;
  void Start(GameTime endTime, float duration, bool showOther);
  static std::string PercentText(float progress);
  std::string RemainingText() const;

  void Update() override;
};

/// Counts from one number to another along a curve, as a text and on a slider.
class CurveProgressCounter : public Behaviour {
 public:
  static constexpr std::string_view ReachedTrigger = "Reached", WasFullTrigger = "WasFull";

  float Duration = 1;  // seconds
  AnimationCurve Curve = AnimationCurve::EaseInOut(0, 0, 1, 1);
  std::int64_t From = 0, To = 0;
  std::int64_t Total = 0;        // 0: nothing is shown
  Ref<platform::Slider> Slider;  // in hundredths
  Ref<platform::Text> Text;
  Ref<GameObject> Target;  // its animator gets the triggers; may be none
  FIELDS(Behaviour, Duration, Curve, From, To, Total, Slider, Text, Target)

  float Elapsed = 0, StartTime = 0;
  bool StartRequested = false, Started = false, Running = false;

  void Update() override;

 private:
  void ShowCount();
  void Fire(std::string_view trigger);
};

/// What the store divides entered amounts by.
struct StorePriceDivisor {
  static inline PerRun<float> Value = 1;
};

/// How many of the levels of an item are taken, and how far the next one is.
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
  Ref<GameObject> MoreIndicator;  // one more place is free
  Ref<Graphic> Marker, ExtraGraphic;
  Color CurrentColor = Color::White;
  bool FeatureOn = false, MoreWanted = false;
  std::int64_t Count = -1;  // below 0: unset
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
