#pragma once

#include "battle/hud/gauges/hud_gauge.h"
#include "platform/ui/text.h"

namespace game {

/// A gauge that shows for a moment what has just been lost or gained. `Refresh`, at the end of that moment, makes the
/// change final; changes that come before count together.
class DeltaGauge : public HudGauge {
 public:
  // Parameters of its animator, beside the change trigger.
  static constexpr std::string_view FractionParameter = "Fraction", DeltaParameter = "Delta";
  static constexpr float LowThreshold = 0.2f;  // of the maximum
  static const Color HealthyColor, LowColor;
  static constexpr std::string_view ValueFormat = "{0:N0} / {1:N0}";

  Ref<Text> ValueText;
  FIELDS(HudGauge, ValueText)

  using HudGauge::Value;
  void SetValue(float amount) override { SetDelta(amount - Value()); }
  float SegmentSize() const override { return Max(); }  // one segment
  void Refresh() override { Commit(); }
  void EndChange();  // when its clip has ended: what came meanwhile is final as well

  float Delta() const { return delta; }
  void SetDelta(float change);
  void Commit();
  void UpdateText(int shown) const;

 protected:
  virtual void ShowChange(float low, float high) = 0;  // in fractions of the maximum
  virtual void ShowCommitted(float fraction) = 0;
  static const Color& ColorFor(float fraction) { return fraction > LowThreshold ? HealthyColor : LowColor; }
  Ref<Animator> ActiveAnimator() const;  // none while it rests

 private:
  float delta = 0;
};

/// Made of filled images.
class FillDeltaGauge : public DeltaGauge {
 public:
  Ref<Image> MainFill, DeltaFill;
  Ref<HudGauge> FractionGauge;  // of maximum 1
  FIELDS(DeltaGauge, MainFill, DeltaFill, FractionGauge)

  static void SetFillAmount(const Ref<Image>& image, float amount) { image->SetFillAmount(amount); }

 protected:
  void ShowChange(float low, float high) override;
  void ShowCommitted(float fraction) override;
};

/// Made of bars whose right anchors move.
class AnchorDeltaGauge : public DeltaGauge {
 public:
  Ref<Graphic> MainBar, DeltaMarker, DeltaBar;
  Ref<NamedSpriteSwitcher> Icon;
  FIELDS(DeltaGauge, MainBar, DeltaMarker, DeltaBar, Icon)

  static void SetAnchorFill(const Ref<Graphic>& graphic, float fraction);  // 0 when it is not finite
  void SetIcon(std::int64_t number) { Icon->SetSpriteByName(platform::ToText(number)); }

 protected:
  void ShowChange(float low, float high) override;
  void ShowCommitted(float fraction) override;
};

}  // namespace game
