#pragma once

#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

/// Shows and changes a scroll position from 0 to 1. The player drags a handle.
class Scrollbar : public Selectable, public IInitializePotentialDragHandler, public IDragHandler {
  float value = 0;

 public:
  float Size = 0.2f;  // size of the handle, as a fraction of the bar
  EngineEvent<float> OnValueChanged;
  FIELDS(Selectable, value, Size, OnValueChanged)

  float Value() const { return value; }
  void SetValue(float wanted);

  void OnPointerDown(PointerEventData* data) override;
  void OnInitializePotentialDrag(PointerEventData* data) override;
  void OnDrag(PointerEventData* data) override;
};

}  // namespace platform
