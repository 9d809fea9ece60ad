#pragma once

#include "framework/component.h"

namespace game {

/// On an armed object that looks ahead once per second.
struct WatchTiming : PlainComponent {
  float LastAlertTime = 0, LastCheckTime = 0;  // seconds
  FIELDS(PlainComponent, LastAlertTime, LastCheckTime)
};

// While it sees somebody.
struct AlertStateA : PlainComponent {};
struct AlertStateB : PlainComponent {};

struct AlertCooldown : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

/// On the part of its prefab that has a body and an `EntityBehaviour`.
struct WatcherBody : Behaviour {};
struct WatcherObject : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};

}  // namespace game
