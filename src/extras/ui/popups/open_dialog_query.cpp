/*
 * Answers whether dialogs are open by sending an event that the system fills in. Ask reads the
 * counter right after sending, so handlers must add to it during the call.
 */
#include "extras/ui/popups/open_dialog_query.h"

#include "framework/engine/engine.h"
#include "framework/system.h"
#include "services/boot/engine_access.h"
#include "ui/popups/popup_events.h"

namespace game {

bool EngineQuery::Ask() {
  QueryEvent query;
  EngineAccess::SendEvent(query, Engine->SharedTarget());
  return query.Counter <= 0;
}

namespace {

class OpenDialogQuerySystem : public EntityLookup {
 public:
  OpenDialogQuerySystem() { On<&OpenDialogQuerySystem::Claim>(); }

  void Claim(QueryEvent& event, Node&, All<NodeList<NodeWith<PopupOpenMarker>>> dialogs) {
    // Adds instead of assigning, so that counts from several handlers can be combined.
    event.Counter += std::ssize(dialogs);
  }
};
INSTALL("MenuFolderInstaller.Install", 8, OpenDialogQuerySystem);

}  // namespace
}  // namespace game
