#pragma once

#include "framework/component.h"

namespace platform {
class CanvasGroup;
}  // namespace platform

namespace game {

class TriggeredAnimationView;

/// On a panel: the group that the panel locks while it has the focus, and the animation that shows the focus.
class PanelFocusTargets : public Behaviour, public IComponent {
 public:
  Ref<CanvasGroup> Group;
  Ref<TriggeredAnimationView> View;
  FIELDS(Behaviour, Group, View)
};
class FocusPanel : public PanelFocusTargets {};
class ReleasingPanel : public PanelFocusTargets {};  // takes the focus from another panel when shown

}  // namespace game
