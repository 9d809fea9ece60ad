#pragma once

#include "framework/framework.h"

namespace game {

/// On effects that are used again: their parts begin where the prefab has them.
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
