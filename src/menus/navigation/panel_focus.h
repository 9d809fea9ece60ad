#pragma once

#include "framework/component.h"

namespace platform {
class CanvasGroup;
}  // namespace platform

namespace game {

class TriggeredAnimationView;

/// What a panel with the focus locks, and the animation that shows it.
class PanelFocusTargets : public Behaviour, public IComponent {
 public:
  Ref<CanvasGroup> Group;
  Ref<TriggeredAnimationView> View;
  FIELDS(Behaviour, Group, View)
};
class FocusPanel : public PanelFocusTargets {};
class ReleasingPanel : public PanelFocusTargets {};  // takes the focus from another one when it is shown

}  // namespace game
