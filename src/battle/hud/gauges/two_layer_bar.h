#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// A bar filled up to one fraction, and in another colour from there to a second one.
class TwoLayerBar : public Behaviour {
 public:
  Ref<RectTransform> BaseMask, BaseContent, GainMask, GainWindow, GainContent;
  FIELDS(Behaviour, BaseMask, BaseContent, GainMask, GainWindow, GainContent)
  float BaseValue = 0, GainValue = 0;  // as they were given, not clamped
  Ref<Image> BaseFill, GainFill, GainWindowFill;

  void SetBase(float value);
  void SetGain(float value);  // starts where the base ends at this moment
  void Build();               // what is missing of its objects
  void Awake() override;

 private:
  void FindOrCreateChild(Ref<RectTransform>& slot, const Ref<Transform>& parent, std::string_view name);
  void BuildMask(Ref<RectTransform>& slot, const Ref<Transform>& parent, std::string_view name, int fillOrigin);
  static void Stretch(const Ref<RectTransform>& rect);
};

}  // namespace game
