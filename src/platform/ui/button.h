#pragma once

#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

class Button : public Selectable, public IPointerClickHandler, public ISubmitHandler {
 public:
  EngineEvent<> OnClick;
  FIELDS(Selectable, OnClick)

  void OnPointerClick(PointerEventData* data) override;  // of the left button, while it is interactable
  void OnSubmit(BaseEventData* data) override;
};

}  // namespace platform
