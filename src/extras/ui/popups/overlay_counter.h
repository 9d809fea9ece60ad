#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// To the entity of an overlay.
struct OverlayShownEvent : EcsEvent {
  float Alpha = 1;
  FIELDS(EcsEvent, Alpha)
};
struct OverlayHiddenEvent : EcsEvent {};
struct OverlayResetEvent : EcsEvent {};

/// Shows an overlay until each OverlayShownEvent was followed by an OverlayHiddenEvent. Each open popup sends both
/// events to all overlays. Needs an animator and a canvas group on the same object.
class OverlayCounterView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  int Requests = 0;
};

}  // namespace game
