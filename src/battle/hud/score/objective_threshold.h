#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// An objective with a counter. It counts as reached some time after the counter has reached the threshold.
struct ObjectiveCounterComponent : PlainComponent, SharedMarker {
  float Delay = 0;  // seconds
  int Count = 0;
  FIELDS(PlainComponent, Delay, Count)
};
struct ObjectiveThresholdComponent : PlainComponent, SharedMarker {
  int Threshold = 0;
  FIELDS(PlainComponent, Threshold)
};
struct ObjectiveCountedEvent : EcsEvent, SharedMarker {};
struct ObjectiveReachedEvent : EcsEvent {};

/// On the battle display: an object that is visible while an objective is reached.
struct ObjectiveReachedView : Behaviour, IComponent {
  Ref<GameObject> Object;
  FIELDS(Behaviour, Object)
  void Show() { Object->SetActive(true); }
  void Hide() { Object->SetActive(false); }
};
struct ObjectiveReachedMarker : PlainComponent {};

}  // namespace game
