/*
 * Empties a strip's container, sparing only the template child.
 */
#include "ui/lists/prefab_strip.h"

namespace game {

void PrefabStrip::ClearExceptTemplate() const {
  for (auto& child : Container->Children()) {
    if (child != Template) Destroy(child->GetGameObject());
  }
}

}  // namespace game
