/*
 * Checks a request flag in each frame and turns it into an event on the session.
 */
#include "extras/devtools/entities/session_refresh.h"

#include "model/session.h"

namespace game {

REGISTER(SessionRefreshEvent);

PendingRequest::PendingRequest() { On<&PendingRequest::OnTick>(); }

void PendingRequest::OnTick(FrameEvent&, SessionNode& session) {
  // Reading the flag also clears it, so one request is not sent twice.
  if (std::exchange(*isPending, false)) ScheduleEventOfTypeOnNode<SessionRefreshEvent>(session);
}

INSTALL("ExtensionInstaller.Install", 500, PendingRequest);

}  // namespace game
