#pragma once

#include "framework/framework.h"

namespace game {

/// Base of every event. Events are passed by reference, so handlers can write results into them for the sender. In
/// comments of events, `To X` names the entity that the event is sent to.
struct EcsEvent : Described {
  std::string ToText() const;  // class and fields
};

// Sent every frame, in this order. Each event has one shared instance, so handlers must not keep it.
struct EarlyFrameEvent : EcsEvent {
  float DeltaTime = 0;
  static EarlyFrameEvent& Instance();
};
struct FrameEvent : EcsEvent {
  float DeltaTime = 0;
  static FrameEvent& Instance();
};
struct LateFrameEvent : EcsEvent {
  float DeltaTime = 0;
  static LateFrameEvent& Instance();
};

/// Sent in every fixed step, before the bodies move.
struct FixedUpdateEvent : EcsEvent {
  float DeltaTime = 0;
  static FixedUpdateEvent& Instance();
};
/// Sent once after every fixed step, when the bodies have moved.
struct AfterFixedStepEvent : EcsEvent {
  static AfterFixedStepEvent& Instance();
};

/// Sent when an entity gets the last component or group that the handler's first node needs.
struct ComponentAddedEvent : EcsEvent {
  static ComponentAddedEvent& Instance();
};
/// Sent before an entity loses a component that the handler's first node needs. The component is still there.
struct ComponentRemovedEvent : EcsEvent {
  static ComponentRemovedEvent& Instance();
};

}  // namespace game
