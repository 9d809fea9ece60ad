#pragma once

#include "framework/component.h"
#include "framework/engine/event_builder.h"

namespace game {

/// To an object that the player drags, or that still spins after a drag: turns the object by `Amount`.
struct RotateByEvent : EcsEvent {
  float Amount = 0;  // degrees
  FIELDS(EcsEvent, Amount)
};
/// To an object that the player can drag: turns the object without a drag, for example with the mouse wheel.
struct RotateInputEvent : EcsEvent {
  float Amount = 0;
  FIELDS(EcsEvent, Amount)
};
/// Sent when the player has not dragged the object for a while.
struct RotateIdleEvent : EcsEvent {};
struct RotateTimerEvent : EcsEvent {};

struct DragRotateSettings : PlainComponent {
  float Sensitivity = 1;  // degrees for each pixel
  float Damping = 2;      // per second
  FIELDS(PlainComponent, Sensitivity, Damping)
};
struct DragSpeedComponent : PlainComponent {
  float Speed = 0;        // degrees/s
  float SpeedBefore = 0;  // speed in the frame before the last drag event
  int LastDragFrame = 0;  // number of the frame with the last drag event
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
