/*
 * Records the local poses of the direct children in their order and writes them back by index, so
 * this order must not change between the two calls.
 */
#include "extras/fx/motion/child_pose_snapshot.h"

namespace game {

REGISTER(ChildPoseSnapshot);

void ChildPoseSnapshot::CapturePose() {
  for (const Ref<Transform>& child : GetTransform()->Children()) {
    LocalPositions.push_back(child->LocalPosition());
    LocalRotations.push_back(child->LocalRotation());
  }
}
void ChildPoseSnapshot::RestorePose() {
  int i = 0;
  for (const Ref<Transform>& child : GetTransform()->Children()) {
    child->SetLocalPosition(At(LocalPositions, i));
    child->SetLocalRotation(At(LocalRotations, i));
    ++i;
  }
}

}  // namespace game
