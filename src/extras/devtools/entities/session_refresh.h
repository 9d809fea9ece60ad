#pragma once

#include "framework/system.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct SessionComponent;

/// Asks the server to send the session's state again.
struct SessionRefreshEvent : EcsEvent, SharedMarker {};

/// Lets code without an entity request a refresh. Several requests in a frame send only one event, in the next frame.
class PendingRequest : public EntityLookup {
 public:
  struct SessionNode : Node {
    Has<SessionComponent> Session;
  };

  PendingRequest();
  void OnTick(FrameEvent& event, SessionNode& session);
  static void Request() { isPending = true; }

 private:
  static inline PerRun<bool> isPending = false;
};

}  // namespace game
