/*
 * Deletes owned entities, reverses animation directions and describes a screen reference as text.
 */
#include "ui/lists/typed_entity_ref.h"

#include "services/boot/engine_access.h"

namespace game {

void TypedEntityRef::Release() const {
  if (Entity && Owned) EngineAccess::DeleteEntity(*Entity);
}

TypedEntityRef& TypedEntityRef::OppositeKind(int kind) {
  // Flipping the lowest bit swaps 0 with 1 and 2 with 3; other values leave `Kind` unchanged.
  if (kind >= 0 && kind <= 3) Kind = kind ^ 1;
  return *this;
}

std::string TypedEntityRef::ToText() const {
  return FormatText("{0}, entity {1}, owned {2}", Type, Entity ? FormatNumber(Entity->Id()) : "none", Owned);
}

}  // namespace game
