/*
 * Flips the target's active state in the frame in which the key goes down, so holding the key does
 * not flip it repeatedly.
 */
#include "extras/ui/buttons/key_toggle.h"

namespace game {

void KeyToggle::Update() {
  if (Input::GetKeyDown(Key)) Target->SetActive(!Target->ActiveInHierarchy());
}

}  // namespace game
