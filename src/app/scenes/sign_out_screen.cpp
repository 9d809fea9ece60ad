#include "app/scenes/sign_out_screen.h"

#include "account/login/sign_in.h"
#include "framework/system.h"
#include "model/scenes/scene_request.h"
#include "model/user/current_user.h"
#include "platform/ui/canvas.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

constexpr int SortingOrder = 100;  // in front of the menu

void BuildSignOutScreen(GameObject& screen) {
  screen.AddComponent<Canvas>()->SortingOrder = SortingOrder;
  screen.AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
  UiSurface::Page(*Ui::Child(screen, "Background"));
  Ui::Title(screen, "Caption", "leaveSigningOut")->SetAlignment(TextAnchor::MiddleCenter);
  Ui::OwnEntity(screen);
  screen.AddComponent<SignOutScreen>();
}

class SignOutScreenSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  struct ScreenNode : Node {
    Has<SignOutScreen> Screen;
  };

  SignOutScreenSystem() {
    On<&SignOutScreenSystem::Show>();
    On<&SignOutScreenSystem::Hide>();
  }

  void Show(SignedOutSignal&, Node&, All<UserNode>, All<NodeList<ScreenNode>> shown) {
    if (shown.empty()) GameObject::Create("SignOutScreen", BuildSignOutScreen);
  }
  /// Hides the screen when the menu for the next player is loaded. Also when a map is loaded: the server can begin a
  /// battle just before it receives the sign-out.
  void Hide(ComponentAddedEvent&, AnyOf<NodeWith<MenuRootComponent>, NodeWith<MapRootComponent>>,
            All<NodeList<ScreenNode>> shown) {
    for (ScreenNode& screen : shown) Object::Destroy(screen.Screen->GetGameObject());
  }
};
INSTALL("MenuSceneInstaller.Install", 500, SignOutScreenSystem);

}  // namespace
}  // namespace game
