#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// A bar with two colours: one up to the base value, another from there to the gain value.
class TwoLayerBar : public Behaviour {
 public:
  Ref<RectTransform> BaseMask, BaseContent, GainMask, GainWindow, GainContent;
  FIELDS(Behaviour, BaseMask, BaseContent, GainMask, GainWindow, GainContent)
  float BaseValue = 0, GainValue = 0;  // not clamped to 0 to 1
  Ref<Image> BaseFill, GainFill, GainWindowFill;

  void SetBase(float value);
  void SetGain(float value);  // starts at the current end of the base
  void Build();               // creates missing child objects
  void Awake() override;

 private:
  void FindOrCreateChild(Ref<RectTransform>& slot, const Ref<Transform>& parent, std::string_view name);
  void BuildMask(Ref<RectTransform>& slot, const Ref<Transform>& parent, std::string_view name, int fillOrigin);
  static void Stretch(const Ref<RectTransform>& rect);
};

}  // namespace game
