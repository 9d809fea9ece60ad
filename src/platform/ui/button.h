#pragma once

#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

class Button : public Selectable, public IPointerClickHandler, public ISubmitHandler {
 public:
  EngineEvent<> OnClick;
  FIELDS(Selectable, OnClick)

  /// Handles only the left mouse button, and only while the button is interactable.
  void OnPointerClick(PointerEventData* data) override;
  void OnSubmit(BaseEventData* data) override;
};

}  // namespace platform
