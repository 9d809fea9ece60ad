#pragma once

#include "framework/framework.h"

namespace game {

/// Base of every event. Events go by reference and are never copied: the sender reads what handlers wrote into them.
struct EcsEvent : Described {
  std::string ToText() const;  // class and fields
};

// Sent every frame, in this order, with one shared instance each that no handler keeps.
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

/// An entity has got the last component or group that the handler's first node needs.
struct ComponentAddedEvent : EcsEvent {
  static ComponentAddedEvent& Instance();
};
/// An entity is about to lose a component that the handler's first node needs; it is still there.
struct ComponentRemovedEvent : EcsEvent {
  static ComponentRemovedEvent& Instance();
};

}  // namespace game
