#include "account/login/login_gate.h"

#include "framework/system.h"
#include "model/session.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"

namespace game {

namespace {

/// Shows the login screen while no player is signed in.
class PanelShowHideSystem : public EntityLookup {
 public:
  struct GateNode : Node {
    Has<PanelObjectComponent> Gate;
  };
  using UserNode = NodeWith<CurrentUserComponent>;

  PanelShowHideSystem() {
    On<&PanelShowHideSystem::ShowUnlessOptional>();
    OnLate<&PanelShowHideSystem::Hide>();  // late, because other handlers still need the screen
    On<&PanelShowHideSystem::HideAlt>();
  }

  void ShowUnlessOptional(ComponentAddedEvent&, AnyOf<GateNode, NodeWith<SessionComponent>>, All<GateNode> gate,
                          All<Optional<UserNode>> user) {
    if (!user) gate->Gate->PanelObject->SetActive(true);
  }
  void Hide(LobbyReadyEvent&, UserNode&, All<GateNode> gate) { gate->Gate->PanelObject->SetActive(false); }
  void HideAlt(ComponentRemovedEvent&, GateNode& gate) {
    if (gate.Gate->PanelObject) gate.Gate->PanelObject->SetActive(false);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, PanelShowHideSystem);

}  // namespace

}  // namespace game
