#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/ui/event_handlers.h"

namespace game {

/// Moves its object with the pointer while it is dragged.
class DragMover : public Behaviour, public IDragHandler {
 public:
  FIELDS(Behaviour)
  void OnDrag(PointerEventData* data) override;
};

}  // namespace game
