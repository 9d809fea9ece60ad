/*
 * Binds a card to one entity, passes its value to the badge and turns a request for data into a
 * selection.
 */
#include "ui/cards/entity_bound_view.h"

#include "services/boot/engine_access.h"
#include "ui/lists/selection_events.h"
#include "ui/numbers/countdown_badge.h"

namespace game {

void EntityBoundView::SetEntity(std::shared_ptr<IEntity> entity) {
  if (entity == Entity) return;
  Entity = entity;
  OnEntityChanged(entity);
}

void EntityBoundView::ShowValue() { Badge->SetValue(Value); }

void EntityBoundView::RequestData() {
  auto entity = Entity;
  if (!entity) return;
  // The component goes on before the event is sent.
  entity->AddComponentIfAbsent<ListSelectedComponent>();
  EngineAccess::SendEvent(RowSelectedEvent(), *entity);
}

}  // namespace game
