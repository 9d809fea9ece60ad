#pragma once

#include "content/pictures/named_sprite_switcher.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// A row of equal segments that fill one after the other.
class GaugeSegmentStrip : public Behaviour {
 public:
  static constexpr int MaxCount = 300;  // limited, because the count comes from the server

  Ref<Image> SegmentPrefab;
  float Gap = 2;  // distance between two segments
  int Count = 1;
  platform::Color Color = platform::Color::White;
  FIELDS(Behaviour, SegmentPrefab, Gap, Count, Color)
  std::vector<Ref<Image>> Segments;  // left to right

  float Fill() const { return fill; }
  void SetFill(float fraction);
  void Build();
  void Clear();
  // Edges of a segment, as fractions of the strip's width.
  float LeftEdge(int segment) const;
  float RightEdge(int segment) const;
  void SyncColor();
  void Update() override { SyncColor(); }

 private:
  float HalfGap() const;
  float fill = 0;
  platform::Color appliedColor;
};

/// Shows a quantity between 0 and its maximum.
class HudGauge : public Behaviour {
 public:
  // Parameters of the gauge's animator.
  static constexpr std::string_view ReadyFlag = "Ready", ChangeTrigger = "Change", PulseTrigger = "Pulse";

  FIELDS(Behaviour)

  virtual float Value() const { return value; }
  virtual void SetValue(float amount) { value = amount; }
  virtual float SegmentSize() const { return 0; }
  virtual void SetSegmentSize(float size) {}
  virtual void Refresh() {}

  const std::vector<Ref<GaugeSegmentStrip>>& Fills();
  float Max() const { return max; }
  void SetMax(float amount);
  void RebuildSegments();
  float Clamp(float amount) const { return std::max(std::min(amount, max), 0.0f); }
  float Share(float amount) const { return max > 0 ? amount / max : 0; }  // 0 if there is no maximum yet

  // Play an animation of the gauge. Ignored if the gauge's animator is disabled.
  static void ShowState(const Component& gauge, bool isReady) { Animate(gauge, isReady, ChangeTrigger); }
  static void Pulse(const Component& gauge, bool isReady) { Animate(gauge, isReady, PulseTrigger); }

 protected:
  float value = 0;

 private:
  static void Animate(const Component& gauge, bool isReady, std::string_view trigger);
  float max = 0;
  std::vector<Ref<GaugeSegmentStrip>> fills;
};

/// A gauge in segments that can blink.
class SegmentedHudGauge : public HudGauge {
 public:
  Ref<GaugeSegmentStrip> MainStrip, EchoStripA, EchoStripB;
  FIELDS(HudGauge, MainStrip, EchoStripA, EchoStripB)

  using HudGauge::Value;
  void SetValue(float amount) override;
  float SegmentSize() const override { return segmentSize; }
  void SetSegmentSize(float size) override;

  void StartBlink(bool isReady);
  void StopBlink();
  bool IsBlinking() const { return !blinking.IsDone(); }

 private:
  Routine BlinkRoutine(bool isReady);
  float segmentSize = 1;
  Coroutine blinking;
};

class IconHudGauge : public SegmentedHudGauge {
 public:
  Ref<GaugeSegmentStrip> RemainderStrip;  // covers the empty part of the main strip
  Ref<NamedSpriteSwitcher> Icon;
  FIELDS(SegmentedHudGauge, RemainderStrip, Icon)

  void Refresh() override;
  void SetIcon(std::int64_t number) { Icon->SetSpriteByName(platform::ToText(number)); }
};

/// A segmented gauge that also shows its share on another gauge.
class LinkedHudGauge : public SegmentedHudGauge {
 public:
  Ref<HudGauge> LinkedGauge;  // its maximum is 1
  FIELDS(SegmentedHudGauge, LinkedGauge)

  void Refresh() override;
};

}  // namespace game
