#pragma once

#include "account/login/account_forms.h"
#include "account/login/login_views.h"
#include "framework/event.h"

namespace game {

/// The two pages of the login screen, which a `TwoStatePanel` on the same object switches. Both are hidden during a
/// sign-in with saved credentials.
class LoginPages : public Behaviour, public IComponent {
 public:
  Ref<AccountPanelView> SignIn, Registration;
  Ref<GameObject> ClientLogo, OwnLogo;  // `ClientLogo` is visible with the desktop client, `OwnLogo` without it
  Ref<Toggle> News;                     // on if the player wants mail about the game
  FIELDS(Behaviour, SignIn, Registration, ClientLogo, OwnLogo, News)

  void HideBoth() const;
};

/// Builds the inactive login screen. While it is active, its entity has the forms for sign-in and registration.
Ref<GameObject> BuildLoginScreen(GameObject& parent);

// Clicks on buttons of the login screen. To the screen's entity.
struct LoginStartEvent : EcsEvent {};
struct LoginRegisterEvent : EcsEvent {};
struct LoginQuickRegisterEvent : EcsEvent {};
struct LoginForgetEvent : EcsEvent {};
struct LoginRememberChangedEvent : EcsEvent {};
struct LoginNewsChangedEvent : EcsEvent {};
struct LoginOpenRulesEvent : EcsEvent {};
struct LoginOpenPrivacyEvent : EcsEvent {};
struct LoginOpenRecoveryEvent : EcsEvent {};

}  // namespace game
