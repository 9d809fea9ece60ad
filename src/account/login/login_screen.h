#pragma once

#include "account/login/account_forms.h"
#include "account/login/login_views.h"

namespace game {

/// The two pages of the login. Neither shows while saved credentials are tried.
class LoginPages : public Behaviour, public IComponent {
 public:
  Ref<AccountPanelView> SignIn, Registration;
  Ref<GameObject> ClientLogo, OwnLogo;  // with and without the desktop client
  Ref<Toggle> News;                     // the player wants mail about the game
  FIELDS(Behaviour, SignIn, Registration, ClientLogo, OwnLogo, News)

  void ShowSignIn() const;
  void ShowRegistration() const;
  void HideBoth() const;
};

/// Inactive. While it is active it has an entity with the two forms and the pages.
Ref<GameObject> BuildLoginScreen(GameObject& parent);

// What its buttons send to that entity.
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
