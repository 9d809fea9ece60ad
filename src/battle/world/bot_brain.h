#pragma once

#include "framework/component.h"

namespace game {

class TaskNode;

/// A vehicle that this machine drives by itself.
struct BotBrain : PlainComponent {
  Vector3 TargetPoint;      // to drive to
  bool FrontClose = false;  // a wall less than half a metre ahead
  bool FrontObstacle = false, FrontWall = false;
  float LastMoveInput = 0, LastTurnInput = 0;
  FIELDS(PlainComponent, TargetPoint, FrontClose, FrontObstacle, FrontWall, LastMoveInput, LastTurnInput)

  std::shared_ptr<TaskNode> Tree;
};

}  // namespace game
