/*
 * Turns right clicks into an EntryMenuEvent for the holder's entity; other buttons, null data or a
 * holder without an entity send nothing.
 */
#include "ui/input/right_click.h"

#include "framework/scene/entity_behaviour.h"
#include "services/boot/engine_access.h"

namespace game {

void RightClickEventSender::OnPointerClick(PointerEventData* data) {
  if (!data || data->Button != PointerButton::Right) return;
  const Ref<EntityBehaviour> holder = Holder ? Holder : GetComponent<EntityBehaviour>();
  if (holder->Entity) EngineAccess::SendEventToBoundEntity<EntryMenuEvent>(holder->Entity);
}

}  // namespace game
