#include "app/autopilot/self_sign_in.h"

#include "account/login/account_forms.h"
#include "account/login/login_views.h"
#include "framework/system.h"
#include "model/user/current_user.h"

namespace game {

namespace {

/// Types the practice server's password into the sign-in form, and presses the button of the form.
class SelfSignInSystem : public EntityLookup {
 public:
  struct FormNode : Node {
    Has<LoginFormView> Form;
  };

  SelfSignInSystem() {
    On<&SelfSignInSystem::FillIn>();
    On<&SelfSignInSystem::Rest>();
  }

  void FillIn(FrameEvent&, FormNode& screen) {
    const LoginFormView& form = *screen.Form;
    if (!PracticeAccess::SignsInByItself() || !form.PasswordInput->IsActiveAndEnabled() ||
        std::exchange(hasTried, true))
      return;
    form.PasswordInput->SetText(PracticeAccess::Password);
    form.Submit->Button->OnSubmit(nullptr);
  }

  /// Leaves the form alone after the first sign-in, even if the sign-in was a saved one.
  void Rest(ComponentAddedEvent&, NodeWith<CurrentUserComponent>&) { hasTried = true; }

 private:
  bool hasTried = false;  // the form is filled in only once, so that the player can sign out
};
INSTALL("AccountInstaller.RegisterSystems", 500, SelfSignInSystem);

}  // namespace

bool& PracticeAccess::SignsInByItself() {
  static PerRun<bool> isOn = false;
  return isOn;
}

}  // namespace game
