#pragma once

#include "framework/system.h"

namespace game {

struct SessionComponent;

/// Creates the console, with commands that send events to the server.
class DevCommandSystem : public EntityLookup {
 public:
  /// Receives the events of the commands. Static, because the console and its commands outlive the engine and its
  /// systems.
  static inline PerRun<std::weak_ptr<IEntity>> Target;

  void Setup(const Node& node);
};

/// Creates the console with all of its commands when the game has a session.
class ExtendedDevCommandSystem : public DevCommandSystem {
 public:
  struct SessionNode : Node {
    Has<SessionComponent> Session;
  };

  ExtendedDevCommandSystem();
  void OnActivate(ComponentAddedEvent& event, SessionNode& session);
};

}  // namespace game
