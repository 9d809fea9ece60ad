#pragma once

#include "framework/event.h"
#include "platform/ui/event_handlers.h"

namespace game {

class EntityBehaviour;

/// To a list entry that the player has clicked with the right mouse button.
struct EntryMenuEvent : EcsEvent {};
/// Sends an EntryMenuEvent when its object is clicked with the right mouse button.
class RightClickEventSender : public Behaviour, public IPointerClickHandler {
 public:
  Ref<EntityBehaviour> Holder;  // has the entity; default: the EntityBehaviour on the same object
  FIELDS(Behaviour, Holder)
  void OnPointerClick(PointerEventData* data) override;
};

}  // namespace game
