#pragma once

#include "framework/framework.h"
#include "platform/ui/layout_rebuilder.h"

namespace game {

/// Recalculates the layout of a rectangle whenever it is shown.
class LayoutRebuildMarker : public Behaviour {
 public:
  Ref<RectTransform> Target;
  FIELDS(Behaviour, Target)
  void OnEnable() override { LayoutRebuilder::MarkLayoutForRebuild(Target); }
};

/// Adds a margin to the first graphic on its object or below, after the layout was calculated.
class DelayedRectFix : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override { StartCoroutine(Fix()); }

 private:
  Routine Fix();
};

}  // namespace game
