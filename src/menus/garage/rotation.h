#pragma once

#include "framework/component.h"
#include "framework/engine/event_builder.h"

namespace game {

/// Turns the object that the player spins.
struct RotateByEvent : EcsEvent {
  float Amount = 0;  // degrees
  FIELDS(EcsEvent, Amount)
};
/// From another input than the pointer.
struct RotateInputEvent : EcsEvent {
  float Amount = 0;
  FIELDS(EcsEvent, Amount)
};
/// Nobody has touched the object for a while.
struct RotateIdleEvent : EcsEvent {};
struct RotateTimerEvent : EcsEvent {};

struct DragRotateSettings : PlainComponent {
  float Sensitivity = 1;  // degrees for each pixel
  float Damping = 2;      // per second
  FIELDS(PlainComponent, Sensitivity, Damping)
};
struct DragSpeedComponent : PlainComponent {
  float Speed = 0;        // degrees/s
  int LastDragFrame = 0;  // its number
};
struct DraggingMarker : PlainComponent {};
struct SpinningMarker : PlainComponent {};

struct RotateTimerSettings : PlainComponent {
  float Delay = 0;  // seconds
  FIELDS(PlainComponent, Delay)
};
struct RotateTimerComponent : PlainComponent {
  ScheduledEvent Pending;
};
struct RotateInputScale : PlainComponent {
  float Factor = 1;
  FIELDS(PlainComponent, Factor)
};

}  // namespace game
