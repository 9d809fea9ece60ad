#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// An objective that counts what happens to it, and answers a while after the count has reached its threshold.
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

/// Shows while an objective has been reached.
struct ObjectiveReachedView : Behaviour, IComponent {
  Ref<GameObject> Object;
  FIELDS(Behaviour, Object)
  void Show() { Object->SetActive(true); }
  void Hide() { Object->SetActive(false); }
};
struct ObjectiveReachedMarker : PlainComponent {};

}  // namespace game
