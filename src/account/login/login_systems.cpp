#include "account/login/login_systems.h"

#include "account/login/credential_codec.h"
#include "account/login/login_screen.h"
#include "account/login/sign_in.h"
#include "account/login/steam_session.h"
#include "framework/system.h"
#include "model/user/current_user.h"
#include "model/user/name_purchase.h"
#include "model/user/user_components.h"
#include "platform/core/base64.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/preferences.h"
#include "services/config/endpoint_settings.h"
#include "ui/layout/two_state_panel.h"

namespace game {

namespace {

constexpr std::string_view MailMarker = "@", LoginKey = "-login", GuestLoginKey = "-guest-login",
                           VersionFile = "version.txt";

struct ScreenNode : Node {
  Has<LoginPages> Pages;
  Has<LoginFormView> Form;
  Has<RegistrationFormView> Registration;
};
struct SessionNode : Node {
  Has<ServerKeyComponent> ServerKey;
  Has<StorageKeyComponent> StorageKey;
  Has<LoginSettingsComponent> Settings;
};
struct UserNode : Node {
  Has<CurrentUserComponent> User;
  Has<NameTextComponent> Name;
};

/// Returns eight random characters, a dot and three more.
std::string RandomSecret() {
  constexpr std::string_view alphabet = "abcdefghijklmnopqrstuvwxyz0123456789";
  std::string secret;
  while (secret.size() < 11) {
    const std::size_t drawn = Crypto::RandomBytes(1)[0] % 64;
    if (drawn < alphabet.size()) secret += alphabet[drawn];
  }
  return secret.insert(8, ".");
}

/// Returns the host of the current endpoint. Omits the port, because the practice server has a new port at each start.
std::string CurrentHost() {
  if (!EndpointSettings::Current()) return {};
  const std::string& address = EndpointSettings::Current()->DataUrl;
  const std::size_t scheme = address.find("://"), start = scheme == address.npos ? 0 : scheme + 3;
  return address.substr(start, address.find_first_of(":/", start) - start);
}

bool IsSavedForThisEndpoint() { return PlayerPrefs::GetString(SignInPreferences::SavedEndpoint) == CurrentHost(); }

/// Returns nothing if the secret was saved for another host: this server could use it to sign in there.
Bytes SavedSecret() {
  if (!IsSavedForThisEndpoint()) return {};
  try {
    Bytes secret = Base64::Decode(PlayerPrefs::GetString(SignInPreferences::SavedSecret));
    return secret.size() == 32 ? secret : Bytes();
  } catch (const FormatError&) {
    return {};
  }
}

/// Sends the requests to sign in or register, and saves the credentials if the player wants this.
class LoginSystem : public EntityLookup {
 public:
  LoginSystem() {
    OnLate<&LoginSystem::SignInAutomatically>();  // late, after the screen was prepared
    On<&LoginSystem::Start>();
    On<&LoginSystem::AnswerChallenge>();
    On<&LoginSystem::BackToIdle>();
    On<&LoginSystem::Register>();
    On<&LoginSystem::RegisterQuickly>();
    On<&LoginSystem::AskToSave>();
    On<&LoginSystem::SaveCredentials>();
    On<&LoginSystem::Forget>();
    On<&LoginSystem::ForgetOnRequest>();
    On<&LoginSystem::MarkSignedOut>();
  }

  void SignInAutomatically(ComponentAddedEvent&, ScreenNode& screen, All<SessionNode> session) {
    SavedLoginEvent saved;
    saved.Login = PlayerPrefs::GetString(SignInPreferences::SavedLogin);
    const Bytes secret = SavedSecret();
    if (session->Entity->HasComponentOf<SignedOutComponent>() || saved.Login.empty() || secret.empty()) {
      const bool isKnown =
          SteamSignInAvailable() || !PrefillValue().empty() || !session->Settings->DefaultLogin.empty();
      return isKnown ? ScheduleEventOfTypeOnNode<ShowSignInSignal>(screen)
                     : ScheduleEventOfTypeOnNode<NoKnownLoginSignal>(screen);
    }
    saved.SavedSecretCipher = CredentialCodec::EncryptWithKey(session->ServerKey->Text, secret);
    saved.DeviceId = DeviceId::Get();
    ScheduleEventOnNode(saved, *session);
  }

  void Start(LoginStartEvent&, ScreenNode& screen, All<SessionNode> session) {
    const LoginFormView& form = *screen.Form;
    form.SetBusy(true);
    form.SetWaiting(true);
    screen.Pages->SignIn->SetSent(true);
    if (form.ExtraInput->GetGameObject()->ActiveInHierarchy()) SendExtraField(form.ExtraText(), *session);
    auto submit = [&](auto event) {
      event.Login = form.LoginText();
      ScheduleEventOnNode(event, *session);
    };
    TextFind(form.LoginText(), MailMarker) >= 0 ? submit(MarkedLoginSubmittedEvent())
                                                : submit(LoginNameSubmittedEvent());
  }

  void AnswerChallenge(LoginChallengeEvent& event, SessionNode& session, All<ScreenNode> screen) {
    const LoginFormView& form = *screen->Form;
    if (event.Challenge.empty())
      return Logger->Error("Cannot sign in: the server has sent no challenge for " + form.LoginText());
    PasswordQuery password;
    ScheduleEventOnNode(password, *screen);
    ChallengeAnswerEvent answer;
    answer.Answer = CredentialCodec::ChallengeAnswer(event.Challenge, password.Text);
    answer.Remember = form.Remember();
    answer.DeviceId = DeviceId::Get();
    ScheduleEventOnNode(answer, session);
    if (answer.Remember) KeepHash(CredentialCodec::HashBytes(password.Text), session);
  }

  void BackToIdle(LoginFailedEvent&, SessionNode& session, All<ScreenNode> screen) {
    // A later sign-in must not save the refused password.
    session.Entity->RemoveComponentIfPresent<PasswordHashComponent>();
    screen->Form->SetBusy(false);
    screen->Form->SetWaiting(false);
    for (const auto& page : {screen->Pages->SignIn, screen->Pages->Registration}) page->SetSent(false);
  }

  void Register(LoginRegisterEvent&, ScreenNode& screen, All<SessionNode> session) {
    const RegistrationFormView& form = *screen.Registration;
    if (form.ExtraBlockShown()) SendExtraField(form.ExtraText(), *session);
    LoginRequestEvent request;
    request.Login = form.LoginText();
    request.Third = form.ThirdText();
    SendRegistration(form.PasswordText(), request, screen, *session);
  }

  void RegisterQuickly(LoginQuickRegisterEvent&, ScreenNode& screen, All<SessionNode> session) {
    LoginRequestEvent request;
    request.QuickRegistration = true;
    SendRegistration(RandomSecret(), request, screen, *session);
  }

  void AskToSave(LobbyReadyEvent&, UserNode& user, All<SessionNode> session) {
    const auto* kept = session->Entity->TryGetComponentOf<PasswordHashComponent>();
    if (!kept) return;
    SaveCredentialsEvent save;
    save.Login = user.Name->Text;
    save.Hash = kept->Hash;
    ScheduleEventOnNode(save, *session);
  }

  void SaveCredentials(SaveCredentialsEvent& event, SessionNode& session) {
    const std::string scrambled = ScrambleForStorage(session.StorageKey->Key, event.Hash);
    PlayerPrefs::SetString(SignInPreferences::SavedLogin, event.Login);
    PlayerPrefs::SetString(SignInPreferences::SavedSecret, scrambled);
    PlayerPrefs::SetString(SignInPreferences::SavedEndpoint, CurrentHost());
    session.Entity->RemoveComponentIfPresent<PasswordHashComponent>();
  }

  void Forget(ForgetCredentialsEvent&, ScreenNode& screen) {
    ForgetCredentials();
    PlayerPrefs::DeleteKey(SignInPreferences::Prefill);
    screen.Form->LoginInput->SetText("");
    ScheduleEventOfTypeOnNode<ShowSignInSignal>(screen);
  }

  void ForgetOnRequest(LoginForgetEvent&, Node& sender, All<SessionNode> session, All<Optional<UserNode>> user) {
    if (!user) return ScheduleEventOfTypeOnNode<ForgetCredentialsEvent>(sender);
    ForgetCredentials();
    PlayerPrefs::SetInt(SignInPreferences::Remember, 0);
    ScheduleEventOfTypeOnNode<SignedOutSignal>(*session);
  }

  /// Prevents the next automatic sign-in, also after the server has removed the player: otherwise, two machines would
  /// sign each other out again and again.
  void MarkSignedOut(AnyOf<When<SignedOutSignal, Node>, When<ComponentRemovedEvent, UserNode>>,
                     All<SessionNode> session) {
    session->Entity->AddComponentIfAbsent<SignedOutComponent>();
  }

 private:
  void SendExtraField(std::string text, SessionNode& session) {
    ExtraFieldEvent extra;
    extra.Text = std::move(text);
    ScheduleEventOnNode(extra, session);
  }

  void SendRegistration(std::string_view password, LoginRequestEvent& request, const ScreenNode& screen,
                        SessionNode& session) {
    const RegistrationFormView& form = *screen.Registration;
    Bytes hash = CredentialCodec::HashBytes(password);
    request.PasswordCipher = CredentialCodec::EncodeWithKey(session.ServerKey->Text, hash);
    request.DeviceId = DeviceId::Get();
    request.HasOptionalNode = SteamManager::Initialized();
    request.Confirmed = form.Confirmed();
    ScheduleEventOnNode(request, session);
    KeepHash(std::move(hash), session);
    form.MessageLabel->SetContent("");
    form.WaitOverlay->SetActive(true);
    screen.Pages->Registration->SetSent(true);
  }

  static void KeepHash(Bytes hash, SessionNode& session) {
    session.Entity->AddComponentIfAbsent<PasswordHashComponent>();
    session.Entity->GetComponentOf<PasswordHashComponent>().Hash = std::move(hash);
  }
};
INSTALL("AccountInstaller.RegisterSystems", 500, LoginSystem);

/// Updates the login screen, and saves the player's choices.
class LoginScreenSystem : public EntityLookup {
 public:
  LoginScreenSystem() {
    On<&LoginScreenSystem::Prepare>();
    On<&LoginScreenSystem::ClearPasswords>();
    On<&LoginScreenSystem::SendVersion>();
    OnLate<&LoginScreenSystem::SelectFirstField>();  // late, after the form was shown
    On<&LoginScreenSystem::ShowRegistration>();
    On<&LoginScreenSystem::ShowFailure>();
    On<&LoginScreenSystem::ShowQuestion>();
    On<&LoginScreenSystem::RenewQuestion>();
    On<&LoginScreenSystem::TellPassword>();
    On<&LoginScreenSystem::StoreRemember>();
    On<&LoginScreenSystem::StorePrefill>();
    On<&LoginScreenSystem::StoreNewName>();
    On<&LoginScreenSystem::ChangeNews>();
    On<&LoginScreenSystem::OpenPage>();
  }

  void Prepare(ComponentAddedEvent&, ScreenNode& screen, All<SessionNode> session) {
    const LoginFormView& form = *screen.Form;
    screen.Pages->HideBoth();
    screen.Pages->ClientLogo->SetActive(SteamManager::Initialized());
    screen.Pages->OwnLogo->SetActive(!SteamManager::Initialized());
    screen.Pages->News->SetIsOn(WantsNews(*session));
    ShowLink(*screen.Pages->SignIn, "Recovery", session->Settings->RecoveryUrl);
    ShowLink(*screen.Pages->Registration, "Rules", session->Settings->RulesUrl);
    ShowLink(*screen.Pages->Registration, "Privacy", session->Settings->PrivacyUrl);
    screen.Registration->Consent->GetGameObject()->SetActive(!session->Settings->RulesUrl.empty());
    screen.Registration->WaitOverlay->SetActive(false);
    if (screen.Registration->ExtraBlock) screen.Registration->ExtraBlock->SetActive(false);
    screen.Registration->MessageLabel->SetContent("");
    for (const auto& page : {screen.Pages->SignIn, screen.Pages->Registration}) page->SetSent(false);
    form.ResetLayout();
    form.SetBusy(false);
    form.MessageLabel->SetContent("");
    form.RememberToggle->SetIsOn(PlayerPrefs::GetInt(SignInPreferences::Remember, 1) != 0);
    Prefill(form, session->Settings->DefaultLogin);
  }

  void ClearPasswords(ComponentRemovedEvent&, ScreenNode& screen) {
    for (const auto& input :
         {screen.Form->PasswordInput, screen.Registration->PasswordInput, screen.Registration->RepeatInput}) {
      if (input) input->SetText("");
    }
  }

  void SendVersion(ComponentAddedEvent&, ScreenNode&, All<SessionNode> session) {
    VersionFileEvent version;
    try {
      version.Text = File::ReadAllText(Application::DataPath() / VersionFile);
      ParseInt32(version.Text);
    } catch (const Error&) {
      version.Text.clear();
    }
    ScheduleEventOnNode(version, *session);
  }

  void SelectFirstField(ShowSignInSignal&, ScreenNode& screen) {
    (screen.Form->LoginText().empty() ? screen.Form->LoginInput : screen.Form->PasswordInput)->Select();
  }

  void ShowRegistration(NoKnownLoginSignal&, ScreenNode& screen) {
    screen.Pages->GetComponent<TwoStatePanel>()->ShowStateB();
    RegistrationFormView::SetInputShown(*screen.Registration->LoginInput, true);
    RegistrationFormView::SetInputShown(*screen.Registration->ThirdInput, true);
    screen.Registration->LoginInput->Select();
  }

  void ShowFailure(LoginFailedEvent& event, SessionNode&, All<ScreenNode> screen) {
    const RegistrationFormView& registration = *screen->Registration;
    if (registration.WaitOverlay->ActiveSelf()) {
      registration.WaitOverlay->SetActive(false);
      registration.ShowRefusal(event.Code == LoginFailedEvent::TooManyAttempts);
      return registration.LoginInput->Select();
    }
    screen->Form->PasswordInput->SetText("");
    event.Code == LoginFailedEvent::TooManyAttempts ? screen->Form->ShowMessageB() : screen->Form->ShowMessageA();
    // Both forms are hidden during a sign-in with saved credentials.
    ScheduleEventOfTypeOnNode<ShowSignInSignal>(*screen);
  }

  void ShowQuestion(ExtraFieldRequestEvent& event, SessionNode&, All<ScreenNode> screen) {
    screen->Form->QuestionLabel->SetContent(event.Text);
    screen->Form->FormPanel->SetActive(true);
    screen->Form->ExtraInput->GetGameObject()->SetActive(true);
    screen->Registration->BuildMirror();
    screen->Registration->ExtraBlock->GetComponentInChildren<Text>(true)->SetContent(event.Text);
  }

  /// Asks for a new question after a failed attempt, because each answer is valid only once.
  void RenewQuestion(LoginFailedEvent& event, SessionNode& session, All<ScreenNode> screen) {
    const Ref<InputField>& answer = screen->Form->ExtraInput;
    if (!answer->GetGameObject()->ActiveSelf() || event.Code == LoginFailedEvent::TooManyAttempts) return;
    for (const auto& input : {answer, screen->Registration->ExtraInput}) input->SetText("");
    NewEventOfType<ExtraFieldRenewEvent>().AttachNode(session).ScheduleDelayed(1);
  }

  void TellPassword(PasswordQuery& query, ScreenNode& screen) { query.Text = screen.Form->PasswordText(); }

  void StoreRemember(LoginRememberChangedEvent&, ScreenNode& screen) {
    PlayerPrefs::SetInt(SignInPreferences::Remember, screen.Form->Remember());
  }

  void StorePrefill(LobbyReadyEvent&, UserNode& user) {
    if (CommandLineValue(GuestLoginKey, "").empty())
      PlayerPrefs::SetString(SignInPreferences::Prefill, user.Name->Text);
  }

  /// Saves a changed name, because the player signs in with the name.
  void StoreNewName(OfferPurchaseResultEvent& result, UserNode& user) {
    if (!result.Success || !CommandLineValue(GuestLoginKey, "").empty()) return;
    PlayerPrefs::SetString(SignInPreferences::Prefill, user.Name->Text);
    if (PlayerPrefs::HasKey(SignInPreferences::SavedLogin) && IsSavedForThisEndpoint())
      PlayerPrefs::SetString(SignInPreferences::SavedLogin, user.Name->Text);
  }

  void ChangeNews(LoginNewsChangedEvent&, ScreenNode& screen, All<SessionNode> session) {
    SettingChangedEvent change;
    change.Value = screen.Pages->News->IsOn();
    if (change.Value == WantsNews(*session)) return;
    if (auto* known = session->Entity->TryGetComponentOf<NewsSettingComponent>())
      known->Value = change.Value;
    else
      wantsNews = change.Value;
    ScheduleEventOnNode(change, *session);
  }

  void OpenPage(AnyOf<LoginOpenRulesEvent, LoginOpenPrivacyEvent, LoginOpenRecoveryEvent> link, Node&,
                All<SessionNode> session) {
    const LoginSettingsComponent& pages = *session->Settings;
    const std::string& url = link.Is<LoginOpenRulesEvent>()     ? pages.RulesUrl
                             : link.Is<LoginOpenPrivacyEvent>() ? pages.PrivacyUrl
                                                                : pages.RecoveryUrl;
    if (!url.empty()) Application::OpenURL(url);
  }

 private:
  /// Shows a link only if the server has a page for it.
  static void ShowLink(const AccountPanelView& page, std::string_view name, const std::string& address) {
    page.Footer->GetTransform()->Find(name)->GetGameObject()->SetActive(!address.empty());
  }

  bool WantsNews(SessionNode& session) const {
    const auto* known = session.Entity->TryGetComponentOf<NewsSettingComponent>();
    return known ? known->Value : wantsNews;
  }

  static void Prefill(const LoginFormView& form, const std::string& defaultLogin) {
    const std::string guest = CommandLineValue(GuestLoginKey, "");
    for (const std::string& name : {defaultLogin, PrefillValue(), guest}) {
      if (!name.empty()) form.LoginInput->SetText(name);
    }
    if (!guest.empty()) form.RememberToggle->SetIsOn(false);
  }

  bool wantsNews = true;  // the value that was last sent to the server
};
INSTALL("AccountInstaller.RegisterSystems", 500, LoginScreenSystem);

}  // namespace

std::string CommandLineValue(std::string_view prefix, std::string_view fallback) {
  const std::string start = std::string(prefix) + "=";
  for (const std::string& argument : Application::Arguments()) {
    if (argument.starts_with(start)) return argument.substr(start.size());
  }
  return std::string(fallback);
}

std::string PrefillValue() { return CommandLineValue(LoginKey, PlayerPrefs::GetString(SignInPreferences::Prefill)); }

void ForgetCredentials() {
  PlayerPrefs::DeleteKey(SignInPreferences::SavedLogin);
  PlayerPrefs::DeleteKey(SignInPreferences::SavedSecret);
  PlayerPrefs::DeleteKey(SignInPreferences::SavedEndpoint);
}

REGISTER(ExtraFieldRequestEvent);
REGISTER(ExtraFieldRenewEvent);
REGISTER(VersionFileEvent);
REGISTER(SettingChangedEvent);
REGISTER(NewsSettingComponent);

}  // namespace game
