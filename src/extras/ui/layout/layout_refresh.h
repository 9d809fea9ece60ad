#pragma once

#include "framework/framework.h"
#include "platform/ui/layout_rebuilder.h"

namespace game {

/// Has a rectangle laid out anew whenever it is shown.
class LayoutRebuildMarker : public Behaviour {
 public:
  Ref<RectTransform> Target;
  FIELDS(Behaviour, Target)
  void OnEnable() override { LayoutRebuilder::MarkLayoutForRebuild(Target); }
};

/// Insets the first graphic at or below its object, once that has been laid out.
class DelayedRectFix : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override { StartCoroutine(Fix()); }

 private:
  Routine Fix();
};

}  // namespace game
