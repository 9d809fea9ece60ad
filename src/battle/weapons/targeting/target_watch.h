#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an armed object that looks ahead once per second.
struct WatchTiming : PlainComponent, SharedMarker {
  float LastAlertTime = 0, LastCheckTime = 0;  // seconds, on the clock of this client
};

// Both are on the armed object while it sees a target.
struct AlertStateA : PlainComponent {};
struct AlertStateB : PlainComponent {};

struct AlertCooldown : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

/// On the part of the armed object's prefab that has a body and an `EntityBehaviour`.
struct WatcherBody : Behaviour {};
struct WatcherObject : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};

}  // namespace game
