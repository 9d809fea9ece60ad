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

/// An overlay that stays as long as somebody needs it. Beside it stand an animator and a canvas group.
class OverlayCounterView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  int Requests = 0;
};

}  // namespace game
