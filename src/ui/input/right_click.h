#pragma once

#include "framework/event.h"
#include "platform/ui/event_handlers.h"

namespace game {

class EntityBehaviour;

/// The player has clicked an entry of a list with the right button.
struct EntryMenuEvent : EcsEvent {};
/// Tells an entity of clicks with the right button on its object.
class RightClickEventSender : public Behaviour, public IPointerClickHandler {
 public:
  Ref<EntityBehaviour> Holder;  // of the entity; the one on its own object unless it is set
  FIELDS(Behaviour, Holder)
  void OnPointerClick(PointerEventData* data) override;
};

}  // namespace game
