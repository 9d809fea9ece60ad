#pragma once

#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

/// A place in something longer than its view, from 0 to 1, chosen by dragging a handle.
class Scrollbar : public Selectable, public IInitializePotentialDragHandler, public IDragHandler {
  float value = 0;

 public:
  float Size = 0.2f;  // of the handle, in fractions of the bar
  EngineEvent<float> OnValueChanged;
  FIELDS(Selectable, value, Size, OnValueChanged)

  float Value() const { return value; }
  void SetValue(float wanted);

  void OnPointerDown(PointerEventData* data) override;
  void OnInitializePotentialDrag(PointerEventData* data) override;
  void OnDrag(PointerEventData* data) override;
};

}  // namespace platform
