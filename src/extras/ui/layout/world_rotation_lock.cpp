/*
 * Sets the world rotation in LateUpdate, after parents may have turned in Update.
 */
#include "extras/ui/layout/world_rotation_lock.h"

namespace game {

void WorldRotationLock::LateUpdate() { GetTransform()->SetRotation(Quaternion::Identity); }

}  // namespace game
