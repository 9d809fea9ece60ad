#pragma once

#include "framework/component.h"

namespace platform {
class CanvasGroup;
}  // namespace platform

namespace game {

class TriggeredAnimationView;

/// On a panel. When the panel gets the focus, `Group` starts to ignore the pointer and `View` restarts.
class PanelFocusTargets : public Behaviour, public IComponent {
 public:
  Ref<CanvasGroup> Group;
  Ref<TriggeredAnimationView> View;
  FIELDS(Behaviour, Group, View)
};
class FocusPanel : public PanelFocusTargets {};
/// When this panel appears, its `Group` accepts the pointer again, unless the panel has the focus.
class ReleasingPanel : public PanelFocusTargets {};

}  // namespace game
