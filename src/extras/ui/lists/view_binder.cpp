/*
 * Gives the same entity to each view, in the order of the list.
 */
#include "extras/ui/lists/view_binder.h"

#include "framework/entity.h"
#include "ui/cards/entity_bound_view.h"

namespace game {

void ViewBinder::BindAll(IEntity& entity) const {
  for (const auto& view : Views) view->SetEntity(entity.Share());
}

}  // namespace game
