#pragma once

#include "framework/system.h"

namespace game {

struct SessionComponent;

/// Makes the console, with commands that turn a line into an event.
class DevCommandSystem : public EntityLookup {
 public:
  /// Gets the events. It belongs to the class: the console and its commands outlive the engine with its systems.
  static inline PerRun<std::weak_ptr<IEntity>> Target;

  void Setup(const Node& node);
};

/// Brings the console with all of its commands as soon as the game has a session.
class ExtendedDevCommandSystem : public DevCommandSystem {
 public:
  struct SessionNode : Node {
    Has<SessionComponent> Session;
  };

  ExtendedDevCommandSystem();
  void OnActivate(ComponentAddedEvent& event, SessionNode& session);
};

}  // namespace game
