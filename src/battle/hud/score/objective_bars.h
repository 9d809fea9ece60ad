#pragma once

#include "battle/hud/markers/objective_icon.h"
#include "framework/component.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// Shows how far each side's objective is from its base. The objective of side 2 starts at the left, the objective of
/// side 1 at the right.
class ObjectiveProgressBars : public Behaviour, public IComponent {
 public:
  Ref<StatusIconAnimator> Side2Icon;
  Ref<RectTransform> Side2Marker;
  Ref<StatusIconAnimator> Side1Icon;
  Ref<RectTransform> Side1Marker;
  FIELDS(Behaviour, Side2Icon, Side2Marker, Side1Icon, Side1Marker)
  int Value = 0;

  void SetSide2Progress(float share);
  void SetSide1Progress(float share);
  static void PlaceMarker(const Ref<RectTransform>& marker, float x);
  void ClearValue() { Value = 0; }
};

}  // namespace game
