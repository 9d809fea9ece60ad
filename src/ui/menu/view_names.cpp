/*
 * Reacts to a NamedViewTag that joins an entity by sending the name of the tag's object to the
 * current user's entity. A later change of the object's name sends nothing.
 */
#include "ui/menu/view_names.h"

#include "framework/system.h"
#include "model/user/current_user.h"
#include "ui/menu/screen_events.h"

namespace game {
namespace {

class ViewNameSystem : public EntityLookup {
 public:
  ViewNameSystem() { On<&ViewNameSystem::SendViewName>(); }

  void SendViewName(ComponentAddedEvent&, NodeWith<NamedViewTag>& view, All<NodeWith<CurrentUserComponent>> user) {
    ViewNameEvent event;
    event.Name = view.Its->Name();
    ScheduleEventOnNode(event, *user);
  }
};
INSTALL("MenuFolderInstaller.Install", 11, ViewNameSystem);

}  // namespace
}  // namespace game
