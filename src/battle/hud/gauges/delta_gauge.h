#pragma once

#include "battle/hud/gauges/hud_gauge.h"
#include "platform/ui/text.h"

namespace game {

/// A gauge that highlights a loss or a gain for a moment. At the end of that moment, `Refresh` makes the change final.
/// Until then, further changes are added to it.
class DeltaGauge : public HudGauge {
 public:
  // Parameters of the gauge's animator, in addition to the change trigger.
  static constexpr std::string_view FractionParameter = "Fraction", DeltaParameter = "Delta";
  static constexpr float LowThreshold = 0.2f;  // share of the maximum; up to this value, the bar has `LowColor`
  static const Color HealthyColor, LowColor;
  static constexpr std::string_view ValueFormat = "{0:N0} / {1:N0}";

  Ref<Text> ValueText;
  FIELDS(HudGauge, ValueText)

  using HudGauge::Value;
  void SetValue(float amount) override { SetDelta(amount - Value()); }
  float SegmentSize() const override { return Max(); }  // one segment
  void Refresh() override { Commit(); }
  void EndChange();  // called at the end of the animation; also makes changes final that happened during it

  float Delta() const { return delta; }
  void SetDelta(float change);
  void Commit();
  void UpdateText(int shown) const;

 protected:
  virtual void ShowChange(float low, float high) = 0;  // both values are fractions of the maximum
  virtual void ShowCommitted(float fraction) = 0;
  static const Color& ColorFor(float fraction) { return fraction > LowThreshold ? HealthyColor : LowColor; }
  Ref<Animator> ActiveAnimator() const;  // null if there is no enabled animator

 private:
  float delta = 0;
};

/// A delta gauge made of filled images.
class FillDeltaGauge : public DeltaGauge {
 public:
  Ref<Image> MainFill, DeltaFill;
  Ref<HudGauge> FractionGauge;  // its maximum is 1
  FIELDS(DeltaGauge, MainFill, DeltaFill, FractionGauge)

  static void SetFillAmount(const Ref<Image>& image, float amount) { image->SetFillAmount(amount); }

 protected:
  void ShowChange(float low, float high) override;
  void ShowCommitted(float fraction) override;
};

/// A delta gauge made of bars whose right anchors move.
class AnchorDeltaGauge : public DeltaGauge {
 public:
  Ref<Graphic> MainBar, DeltaMarker, DeltaBar;
  Ref<NamedSpriteSwitcher> Icon;
  FIELDS(DeltaGauge, MainBar, DeltaMarker, DeltaBar, Icon)

  static void SetAnchorFill(const Ref<Graphic>& graphic, float fraction);  // uses 0 if the fraction is not finite
  void SetIcon(std::int64_t number) { Icon->SetSpriteByName(platform::ToText(number)); }

 protected:
  void ShowChange(float low, float high) override;
  void ShowCommitted(float fraction) override;
};

}  // namespace game
