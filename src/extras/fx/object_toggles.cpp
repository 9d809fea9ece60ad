/*
 * Activates one object of a pair and deactivates the other.
 */
#include "extras/fx/object_toggles.h"

namespace game {

REGISTER(ObjectDeactivator);

void ObjectPairToggle::Show(bool first) const {
  First->GetGameObject()->SetActive(first);
  Second->SetActive(!first);
}

}  // namespace game
