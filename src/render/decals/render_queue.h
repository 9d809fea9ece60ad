#pragma once

#include "framework/framework.h"

namespace game {

struct RenderQueue {
  static constexpr int Effects = 3150;

  /// All renderers of the object and below it are drawn in this place, with materials of their own. What is not shown
  /// yet has no active ones.
  static void SetInChildren(const Ref<GameObject>& root, int queue, bool inactive = false);
};

/// Draws its object a little later than others with the same material would be.
class RenderQueueOffset : public Behaviour {
 public:
  int QueueOffset = 1;
  FIELDS(Behaviour, QueueOffset)
  void Start() override;
  void AddToProjector();
};

}  // namespace game
