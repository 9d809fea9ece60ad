#pragma once

#include "framework/framework.h"

namespace game {

/// On effects from a pool: restores the poses of their parts from the prefab.
class ChildPoseSnapshot : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::vector<Vector3> LocalPositions;
  std::vector<Quaternion> LocalRotations;

  void Awake() override { CapturePose(); }
  void OnEnable() override { RestorePose(); }
  void CapturePose();
  void RestorePose();
};

}  // namespace game
