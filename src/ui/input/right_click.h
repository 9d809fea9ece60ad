#pragma once

#include "framework/event.h"
#include "platform/ui/event_handlers.h"

namespace game {

/// The player has clicked an entry of a list with the right button.
struct EntryMenuEvent : EcsEvent {};
/// Tells the entity of its object of clicks with the right button.
class RightClickEventSender : public Behaviour, public IPointerClickHandler {
 public:
  FIELDS(Behaviour)
  void OnPointerClick(PointerEventData* data) override;
};

}  // namespace game
