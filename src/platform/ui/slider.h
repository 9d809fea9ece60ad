#pragma once

#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

class Image;

/// Lets the player choose a number by pressing or dragging inside its rectangle, from left to right.
class Slider : public Selectable, public IInitializePotentialDragHandler, public IDragHandler {
  float minValue = 0, maxValue = 1, value = 0;
  Ref<Image> fill;

 public:
  EngineEvent<float> OnValueChanged;
  FIELDS(Selectable, minValue, maxValue, value, fill, OnValueChanged)

  float MinValue() const { return minValue; }
  void SetMinValue(float low);  // limits the value, which can call `OnValueChanged`
  float MaxValue() const { return maxValue; }
  void SetMaxValue(float high);
  float Value() const { return value; }
  void SetValue(float wanted);
  Ref<Image> Fill() const { return fill; }  // image of the type Filled that shows the value
  void SetFill(const Ref<Image>& value);

  void OnPointerDown(PointerEventData* data) override;
  void OnInitializePotentialDrag(PointerEventData* data) override;
  void OnDrag(PointerEventData* data) override;
  void OnMove(AxisEventData* data) override;  // left and right change the value by a tenth of the range

 private:
  void ShowValue() const;
};

}  // namespace platform
