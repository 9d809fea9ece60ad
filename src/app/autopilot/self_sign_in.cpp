#include "app/autopilot/self_sign_in.h"

#include "account/login/account_forms.h"
#include "account/login/login_views.h"
#include "account/login/sign_in.h"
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
    OnLate<&SelfSignInSystem::HideRefusal>();  // late, because the form shows its message first
  }

  void FillIn(FrameEvent&, FormNode& screen) {
    const LoginFormView& form = *screen.Form;
    if (!PracticeAccess::SignsInByItself() || !form.PasswordInput->IsActiveAndEnabled() ||
        std::exchange(hasTried, true))
      return;
    awaitsAnswer = true;
    form.PasswordInput->SetText(PracticeAccess::Password);
    form.Submit->Button->OnSubmit(nullptr);
  }

  /// Leaves the form alone after the first sign-in, even if the sign-in was a saved one.
  void Rest(ComponentAddedEvent&, NodeWith<CurrentUserComponent>&) {
    hasTried = true;
    awaitsAnswer = false;
  }

  /// Hides the message about a wrong password, because the player has not typed one. The account has its own password.
  void HideRefusal(LoginFailedEvent&, Node&, All<FormNode> screen) {
    if (std::exchange(awaitsAnswer, false)) screen->Form->MessageLabel->SetContent("");
  }

 private:
  bool hasTried = false;  // the form is filled in only once, so that the player can sign out
  bool awaitsAnswer = false;
};
INSTALL("AccountInstaller.RegisterSystems", 500, SelfSignInSystem);

}  // namespace

bool& PracticeAccess::SignsInByItself() {
  static PerRun<bool> isOn = false;
  return isOn;
}

}  // namespace game
