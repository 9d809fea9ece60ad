#include "account/login/credential_codec.h"
#include "account/login/login_screen.h"
#include "account/login/login_systems.h"
#include "account/login/name_check.h"
#include "account/login/sign_in.h"
#include "account/login/steam_session.h"
#include "account/presence/device_report.h"
#include "menus/account/name_change.h"
#include "model/session.h"
#include "platform/core/base64.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/preferences.h"
#include "services/config/endpoint_settings.h"
#include "support/expected_errors.h"
#include "support/screen_test.h"

using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

const RsaKey& ServerKey() {
  static const RsaKey key = RsaKey::Generate(1024);
  return key;
}
const Bytes StorageKey{1, 2, 3, 4, 5};
const std::string Challenge = Base64::Encode(Bytes(32, 9));

struct FakeSteam : ISteamClient {
  bool IsSteamRunning() override { return true; }
  void RunCallbacks() override {
    if (std::exchange(isAsked, false)) TicketResponded.Invoke();
  }
  void Shutdown() override {}
  void SetWarningMessageHook(std::function<void(std::string_view)>) override {}
  std::uint32_t GetAuthSessionTicket(std::span<std::uint8_t> buffer) override {
    ++Requests;
    isAsked = true;
    buffer[0] = 0xAB;
    buffer[1] = 1;
    return 2;
  }
  std::uint64_t GetSteamID() override { return 76561198000000001; }
  std::string GetPersonaName() override { return "Otto"; }
  int Requests = 0;
  bool isAsked = false;
};

class Login : public test::ScreenTest {
 protected:
  Login() : ScreenTest({"AccountInstaller.RegisterSystems", "SteamQuerySystem", "FormPanelSystem"}) {
    World.Entity("rules").AddComponentOf<LoginForm>([](LoginForm& form) {
      form.NameRuleA = TextPattern("^\\w");
      form.NameRuleB = TextPattern("\\w$");
      form.NameFormPattern = TextPattern("^[a-z.]+$");
      form.NameForbiddenPattern = TextPattern("\\.\\.");
      form.OptionalFieldPattern = TextPattern("^$|@");
      std::tie(form.NameMinLength, form.NameMaxLength, form.SecondMinLength, form.SecondMaxLength) =
          std::tuple(3, 6, 3, 8);
    });
    Give<SessionComponent>(Session);
    Give<ServerKeyComponent>(Session,
                             Base64::Encode(ServerKey().Modulus()) + ":" + Base64::Encode(ServerKey().Exponent()));
    Give<StorageKeyComponent>(Session, StorageKey);
    Give<LoginSettingsComponent>(Session, "player", "https://example.com/rules");
    Screen = Add(&BuildLoginScreen);
  }

  void Show() {
    Screen->SetActive(false);
    TakeSent();
    Screen->SetActive(true);
    World.Frame();
  }
  void ShowRegistration() {
    Show();
    Click("NewAccount");
    TakeSent();
  }
  void SubmitPassword(std::string_view password) {
    Enter("SignIn/Password", password);
    Click("Idle/Enter");
    Send<LoginChallengeEvent>(Session, Challenge);
  }
  void Accept() { Send<LobbyReadyEvent>(SignIn()); }
  static std::string Saved() { return PlayerPrefs::GetString(SignInPreferences::SavedSecret); }

  IEntity& Session = World.Entity("session");
  Object Screen;
};

}  // namespace

TEST(CredentialCodec, AnswersAChallengeAndScramblesTheSavedHash) {
  const Bytes hash = CredentialCodec::HashBytes("secret");
  EXPECT_EQ(CredentialCodec::ChallengeAnswer(Base64::Encode(Bytes(32)), "secret"),
            CredentialCodec::HashToBase64(CredentialCodec::Concat(hash, hash)));
  EXPECT_THROW(CredentialCodec::ChallengeAnswer(Base64::Encode(Bytes(31)), "secret"), ArgumentError);
  EXPECT_THROW(CredentialCodec::EncryptWithKey("AQAB", hash), FormatError);
  EXPECT_EQ(Base64::Decode(ScrambleForStorage(StorageKey, hash))[31], hash[31] ^ 2);
  EXPECT_THROW(ScrambleForStorage({}, hash), DivideByZeroError);
}

TEST_F(Login, PasswordIsNeitherShownNorSentNorSaved) {
  Show();
  EXPECT_EQ(TextOf("SignIn/Name"), "player");
  EXPECT_FALSE(CanPress("Idle/Enter"));
  EXPECT_FALSE(Shown("Idle/Client"));
  SubmitPassword("secret");
  EXPECT_EQ(TextOf("SignIn/Password"), "******");
  EXPECT_TRUE(Shown("SigningIn"));
  EXPECT_EQ(Last<LoginNameSubmittedEvent>().Login, "player");
  EXPECT_EQ(Last<ChallengeAnswerEvent>().Answer, CredentialCodec::ChallengeAnswer(Challenge, "secret"));
  for (const Sent& event : TakeSent()) EXPECT_THAT(event.Text, Not(HasSubstr("secret")));
  EXPECT_EQ(Saved(), "") << "saved only after the server has accepted the password";

  Accept();
  EXPECT_EQ(Saved(), ScrambleForStorage(StorageKey, CredentialCodec::HashBytes("secret")));
  EXPECT_FALSE(Session.HasComponentOf<PasswordHashComponent>());

  Show();
  EXPECT_FALSE(Shown("SignIn")) << "the next sign-in is automatic";
  EXPECT_EQ(Screen->GetComponent<LoginFormView>()->PasswordText(), "");
  EXPECT_EQ(Last<SavedLoginEvent>().Login, "Marina");
  EXPECT_EQ(ServerKey().Decrypt(Last<SavedLoginEvent>().SavedSecretCipher, RsaPadding::Pkcs1), Base64::Decode(Saved()));
  Send<LoginFailedEvent>(Session);
  EXPECT_EQ(TextOf("SignIn/Message"), "You are not signed in: wrong name or password");
}

TEST_F(Login, RefusedPasswordIsNotSavedByALaterSignIn) {
  Show();
  SubmitPassword("wrong");
  Send<LoginFailedEvent>(Session);
  EXPECT_FALSE(Shown("SigningIn"));
  Click("Remember");
  Enter("SignIn/Name", "a@b.c");
  SubmitPassword("right");
  EXPECT_EQ(Last<MarkedLoginSubmittedEvent>().Login, "a@b.c");
  EXPECT_FALSE(Last<ChallengeAnswerEvent>().Remember);
  Accept();
  EXPECT_EQ(Saved(), "");
  EXPECT_EQ(PlayerPrefs::GetInt(SignInPreferences::Remember, 1), 0);
}

TEST_F(Login, SavedPasswordIsSentOnlyToItsOwnHost) {
  const auto isSentTo = [&](const char* address) {
    EndpointSettings::Current()->DataUrl = address;
    Show();
    return !Shown("SignIn");
  };
  EndpointSettings::Current() = std::make_shared<EndpointSettings>();
  EndpointSettings::Current()->DataUrl = "http://127.0.0.1:5089/client-settings.yml";
  Show();
  SubmitPassword("secret");
  Accept();
  EXPECT_FALSE(isSentTo("https://eu-1.example.com/client-settings.yml"));
  EXPECT_TRUE(isSentTo("http://127.0.0.1:41234/client-settings.yml")) << "a practice server has a new port each time";
}

TEST_F(Login, FormAppearsWhenTheSavedCredentialsAreUseless) {
  PlayerPrefs::SetString(SignInPreferences::SavedLogin, "Marina");
  for (const std::string& secret : {std::string(), std::string("not Base64!"), Base64::Encode(Bytes(300))}) {
    PlayerPrefs::SetString(SignInPreferences::SavedSecret, secret);
    Show();
    EXPECT_TRUE(Shown("SignIn")) << secret;
  }
  PlayerPrefs::SetString(SignInPreferences::SavedSecret, Base64::Encode(Bytes(32)));
  Send<SignedOutSignal>(Session);
  Show();
  EXPECT_THAT(TakeNames(), Not(Contains("SavedLoginEvent")));
  Enter("SignIn/Name", "Marina");
  Click("Forget");
  EXPECT_FALSE(PlayerPrefs::HasKey(SignInPreferences::SavedLogin));
  EXPECT_EQ(TextOf("SignIn/Name"), "");

  Session.GetComponentOf<LoginSettingsComponent>().DefaultLogin = "";
  Show();
  EXPECT_TRUE(Shown("Register")) << "no name is known on this machine";
  ApplicationData().Arguments = {"game", "-login=Otto"};
  Show();
  EXPECT_EQ(TextOf("SignIn/Name"), "Otto");
}

TEST_F(Login, LinksWithoutAPageOnTheServerAreHidden) {
  Show();
  const auto isOffered = [&](std::string_view name) {
    for (const auto& link : Screen->GetComponentsInChildren<Button>(true)) {
      if (link->GetGameObject()->Name() == name) return link->GetGameObject()->ActiveSelf();
    }
    return false;
  };
  EXPECT_TRUE(isOffered("Rules"));
  EXPECT_FALSE(isOffered("Privacy") || isOffered("Recovery"));
  ShowRegistration();
  EXPECT_TRUE(Shown("Register/Consent"));
  Session.GetComponentOf<LoginSettingsComponent>().RulesUrl = "";
  ShowRegistration();
  EXPECT_FALSE(Shown("Register/Consent")) << "there are no rules to accept";
  Click("Register/Quick");
  EXPECT_TRUE(Last<LoginRequestEvent>().Confirmed);
}

TEST_F(Login, ServerMessageCanArriveBeforeTheSettings) {
  Session.RemoveComponentOf<LoginSettingsComponent>();
  Show();
  Send<ServerMessageEvent>(Session, "Have fun");
  Give<LoginSettingsComponent>(Session);
  EXPECT_EQ(TextOf("Header/Notice"), "Have fun");
}

TEST_F(Login, ChangedNameIsSavedForTheNextSignIn) {
  PlayerPrefs::SetString(SignInPreferences::SavedLogin, "player");
  IEntity& user = SignIn();
  Send<OfferPurchaseResultEvent>(user, false);
  EXPECT_EQ(PlayerPrefs::GetString(SignInPreferences::SavedLogin), "player");
  Send<OfferPurchaseResultEvent>(user, true);
  for (auto kept : {SignInPreferences::SavedLogin, SignInPreferences::Prefill})
    EXPECT_EQ(PlayerPrefs::GetString(kept), "Marina");
  ForgetCredentials();
  Send<OfferPurchaseResultEvent>(user, true);
  EXPECT_FALSE(PlayerPrefs::HasKey(SignInPreferences::SavedLogin));
}

TEST_F(Login, InvalidChallengesAndABrokenFlowAreErrors) {
  Show();
  TakeSent();
  EXPECT_THROW(Send<LoginChallengeEvent>(Session, "AAAA"), ArgumentError);
  test::ExpectErrors(1);
  Send<LoginChallengeEvent>(Session, "");
  EXPECT_THAT(TakeNames(), Not(Contains("ChallengeAnswerEvent")));
  EXPECT_THROW(Send<LoginFailedEvent>(Session, 7), AccountFlowException);
}

TEST_F(Login, FieldsExplainTheirErrors) {
  ShowRegistration();
  const char* cases[][3] = {{"Name", ".ab", "A name begins with A to Z or a digit."},
                            {"Name", "ab.", "A name ends with A to Z or a digit."},
                            {"Name", "a..b", "Never two of . _ - in a row."},
                            {"Name", "a b", "Only A to Z, digits and . _ -"},
                            {"Name", "ab", "At least 3 characters."},
                            {"Name", "abcdefg", "At most 6 characters."},
                            {"Name", "", ""},
                            {"Name", "abc", "The name is being checked."},
                            {"Password", "ab", "At least 3 characters."},
                            {"Password", "123456789", "At most 8 characters."},
                            {"Password", "abc", "The password must not be the name."},
                            {"Repeat", "abd", "The two do not match."},
                            {"Mail", "nobody", "This is not an email address."},
                            {"Mail", "", ""}};
  for (const auto& [field, text, message] : cases) {
    Enter(FormatText("Register/{0}", field), text);
    EXPECT_EQ(TextOf(FormatText("Register/{0}/Message", field)), message) << text;
  }
  EXPECT_THAT(TakeNames(), ElementsAre("NameCheckEvent")) << "only a valid name is sent to the server";
  Enter("Register/Name", "abcd");
  EXPECT_EQ(TextOf("Register/Password/Message"), "");
  Enter("Register/Password", "abd");
  EXPECT_EQ(TextOf("Register/Repeat/Message"), "");
  Enter("Register/Mail", std::string(300, '@'));
  EXPECT_EQ(TextOf("Register/Mail").size(), 254u);
}

TEST_F(Login, InvalidMailAddressStaysInvalidAfterAChangeOfForms) {
  ShowRegistration();
  for (auto [field, text] :
       {std::pair("Name", "abcd"), {"Password", "secret"}, {"Repeat", "secret"}, {"Mail", "nobody"}})
    Enter(FormatText("Register/{0}", field), text);
  for (const char* link : {"HaveAccount", "NewAccount"}) Click(link);
  Send<NameFreeEvent>(Session, "abcd");
  EXPECT_FALSE(CanPress("Register/Create"));
  Enter("Register/Mail", "");
  EXPECT_TRUE(CanPress("Register/Create"));
}

TEST_F(Login, RegistrationWaitsForAFreeName) {
  ShowRegistration();
  Enter("Register/Name", "abcd");
  Enter("Register/Password", "secret");
  Enter("Register/Repeat", "secret");
  Send<NameFreeEvent>(Session, "abc");
  EXPECT_FALSE(CanPress("Register/Create")) << "the answer is for an older text";
  Send<NameTakenEvent>(Session, "abcd");
  EXPECT_EQ(TextOf("Register/Name/Message"), "This name is taken.");
  Enter("Register/Name", "abcde");
  Send<NameFreeEvent>(Session, "abcde");
  Send<ExtraFieldRequestEvent>(Session, "2 + 2?");
  EXPECT_EQ(TextOf("Register/Question/Text"), "2 + 2?");
  Enter("Register/Question/Answer", "4");
  Click("Consent");
  Click("Register/Name");  // so that the next click removes the focus from the field
  TakeSent();
  Click("Register/Create");

  EXPECT_THAT(TakeNames(), ElementsAre("ExtraFieldEvent", "LoginRequestEvent"));
  const auto request = Last<LoginRequestEvent>();
  EXPECT_EQ(std::tuple(request.Login, request.Confirmed, request.QuickRegistration), std::tuple("abcde", true, false));
  EXPECT_EQ(ServerKey().Decrypt(Base64::Decode(request.PasswordCipher), RsaPadding::Pkcs1),
            CredentialCodec::HashBytes("secret"));
  EXPECT_TRUE(Shown("Registering"));
  for (const char* button : {"Register/Create", "Register/Quick"})
    EXPECT_FALSE(CanPress(button)) << "the request is already sent";

  Send<LoginFailedEvent>(Session);
  EXPECT_FALSE(Shown("Registering"));
  EXPECT_EQ(TextOf("Register/Message"), "The account was not created. Try another name.");
  for (const char* button : {"Register/Create", "Register/Quick"}) EXPECT_TRUE(CanPress(button));
  EXPECT_FALSE(Shown("SignIn/Name"));
  ShowRegistration();
  EXPECT_FALSE(Shown("Register/Question")) << "the question belongs to the earlier attempt";
}

TEST_F(Login, QuickRegistrationSavesItsRandomPassword) {
  ShowRegistration();
  Click("Rules");
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.com/rules"));
  Click("Register/Quick");
  const auto request = Last<LoginRequestEvent>();
  EXPECT_EQ(std::tuple(request.Login, request.QuickRegistration), std::tuple("", true));
  Accept();
  EXPECT_EQ(Saved(), ScrambleForStorage(
                         StorageKey, ServerKey().Decrypt(Base64::Decode(request.PasswordCipher), RsaPadding::Pkcs1)));
}

TEST_F(Login, SendsTheVersionAndTheDeviceReport) {
  Directory::Create(Application::DataPath());
  for (auto [file, sent] : {std::pair("12", "12"), std::pair("12a", "")}) {
    File::WriteAllText(Application::DataPath() / "version.txt", file);
    Show();
    EXPECT_EQ(Last<VersionFileEvent>().Text, sent);
  }
  EXPECT_THAT(WrittenLines(), Contains("[status] Login"));
  Directory::Create(DeviceReport::DigestedFile().parent_path());
  File::WriteAllText(DeviceReport::DigestedFile(), "abc");
  Give<SessionComponent>(World.Entity("another session"));
  EXPECT_THAT(Last<DeviceReportEvent>().Json,
              testing::EndsWith(R"("EntryKind":"Standalone","FileDigest":"900150983CD24FB0D6963F7D28E17F72"})"));
}

TEST_F(Login, RequestsForTheDesktopClientAreRefusedWithoutIt) {
  Show();
  Send<SteamAuthRequestEvent>(Session);
  EXPECT_THAT(TakeNames(), Contains("SteamUnavailableSignal"));
  EXPECT_EQ(platform::Object::FindObjectsOfType<SteamManager>().size(), 1u);
}

TEST_F(Login, TicketOfTheDesktopClientSignsIn) {
  const auto client = std::make_shared<FakeSteam>();
  SteamManager::Instance()->Adopt(client);
  Show();
  const auto login = Last<SteamLoginEvent>();
  EXPECT_EQ(std::tuple(login.SteamId, login.Ticket, login.PersonaName),
            std::tuple("76561198000000001", "AB01", "Otto"));

  for (auto [wait, requests] : {std::pair(9.8f, 1), std::pair(0.3f, 2)}) {
    World.Run(wait);
    Send<SteamTicketRequestEvent>(Session);
    EXPECT_EQ(client->Requests, requests);
  }
  SignIn();
  client->TransactionAuthorized.Invoke({4000000000, 1ull << 63, 2});
  const auto paid = Last<SteamEventCopy>();
  EXPECT_EQ(std::tuple(paid.OrderId, paid.AppId, paid.Authorized), std::tuple("9223372036854775808", 4000000000, true));
}

TEST_F(Login, NameIsTrimmedAndAWrongAnswerRequestsANewQuestion) {
  Show();
  Send<ExtraFieldRequestEvent>(Session, "2 + 2");
  Click("SignIn/Name");
  Enter("SignIn/Name", " otto ");
  Enter("Question/Answer", "5");
  SubmitPassword("secret");
  EXPECT_EQ(Last<LoginNameSubmittedEvent>().Login, "otto");
  EXPECT_EQ(Last<ExtraFieldEvent>().Text, "5");

  Send<LoginFailedEvent>(Session);
  EXPECT_EQ(Shown("Question/Answer")->GetComponent<InputField>()->Text(), "");
  World.Run(0.9f);
  EXPECT_THAT(TakeNames(), Not(Contains("ExtraFieldRenewEvent")));
  World.Run(0.2f);
  EXPECT_THAT(TakeNames(), ElementsAre("ExtraFieldRenewEvent"));
}
