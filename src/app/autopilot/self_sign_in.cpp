#include "app/autopilot/self_sign_in.h"

#include "account/login/account_forms.h"
#include "account/login/login_views.h"
#include "framework/system.h"
#include "model/user/current_user.h"

namespace game {

namespace {

/// Types the password of the practice server into the sign-in form, and presses its button.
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

  void Rest(ComponentAddedEvent&, NodeWith<CurrentUserComponent>&) { hasTried = true; }  // with a saved sign-in, too

 private:
  bool hasTried = false;  // who signs out stays so
};
INSTALL("AccountInstaller.RegisterSystems", 500, SelfSignInSystem);

}  // namespace

bool& PracticeAccess::SignsInByItself() {
  static PerRun<bool> isOn = false;
  return isOn;
}

}  // namespace game
