#include "extras/menus/navigation/panel_focus.h"

#include "framework/system.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/animator_switches.h"

namespace game {
namespace {

/// Gives the focus to the FocusPanel that appeared last. Only this panel releases its group when it disappears.
class PanelFocusSystem : public EntityLookup {
 public:
  PanelFocusSystem() {
    On<&PanelFocusSystem::Focus>();
    On<&PanelFocusSystem::Release>();
    On<&PanelFocusSystem::ReleaseOther>();
  }

  void Focus(ComponentAddedEvent&, NodeWith<FocusPanel>& panel) {
    FocusedEntityId = panel.Entity->Id();
    panel.Its->Group->BlocksRaycasts = false;
    panel.Its->View->Replay();
  }
  void Release(ComponentRemovedEvent&, NodeWith<FocusPanel>& panel) {
    if (panel.Entity->Id() == FocusedEntityId) GiveBack(*panel.Its);
  }
  void ReleaseOther(ComponentAddedEvent&, NodeWith<ReleasingPanel>& panel) {
    if (panel.Entity->Id() != FocusedEntityId) GiveBack(*panel.Its);
  }

 private:
  static void GiveBack(const PanelFocusTargets& targets) {
    if (!targets.Group) return;  // null if the scene was destroyed
    targets.Group->BlocksRaycasts = true;
    targets.View->FireTrigger();
  }

  EntityId FocusedEntityId = 0;
};
INSTALL("MenuFolderInstaller.Install", 4, PanelFocusSystem);

}  // namespace
}  // namespace game
