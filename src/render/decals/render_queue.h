#pragma once

#include "framework/framework.h"

namespace game {

struct RenderQueue {
  static constexpr int Effects = 3150;

  /// Gives all renderers on the object and below it materials of their own with this queue. Inactive objects are
  /// skipped unless `inactive` is set: objects that are still hidden need it.
  static void SetInChildren(const Ref<GameObject>& root, int queue, bool inactive = false);
};

/// Draws an object slightly later than others with the same material.
class RenderQueueOffset : public Behaviour {
 public:
  int QueueOffset = 1;
  FIELDS(Behaviour, QueueOffset)
  void Start() override;
  void AddToProjector();
};

}  // namespace game
