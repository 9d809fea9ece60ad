#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On the session.

/// The key that encrypts passwords: "modulus:exponent".
struct ServerKeyComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};
/// The key that scrambles the saved secret.
struct StorageKeyComponent : PlainComponent, SharedMarker {
  std::vector<std::uint8_t> Key;
  FIELDS(PlainComponent, Key)
};
struct LoginSettingsComponent : PlainComponent, SharedMarker {
  std::string DefaultLogin;
  std::string RulesUrl, PrivacyUrl, RecoveryUrl;
  FIELDS(PlainComponent, DefaultLogin, RulesUrl, PrivacyUrl, RecoveryUrl)
};
/// Exists until the server has accepted the password and the hash is saved. `Hash` is not in FIELDS, so that no debug
/// text shows it.
struct PasswordHashComponent : PlainComponent {
  FIELDS(PlainComponent)
  std::vector<std::uint8_t> Hash;
};
struct SignedOutComponent : PlainComponent {};  // prevents an automatic sign-in

/// On a user who has chosen no password, and therefore cannot sign in again after signing out.
struct GuestMarker : PlainComponent, SharedMarker {};

// To the session, and forwarded to the server.

struct LoginNameSubmittedEvent : EcsEvent, SharedMarker {
  std::string Login;
  FIELDS(EcsEvent, Login)
};
struct MarkedLoginSubmittedEvent : EcsEvent, SharedMarker {  // `Login` is a mail address
  std::string Login;
  FIELDS(EcsEvent, Login)
};
struct ChallengeAnswerEvent : EcsEvent, SharedMarker {
  std::string Answer;
  bool Remember = false;
  std::string DeviceId;
  FIELDS(EcsEvent, Answer, Remember, DeviceId)
};
/// Registers a new player.
struct LoginRequestEvent : EcsEvent, SharedMarker {
  std::string Login, PasswordCipher, Third, DeviceId;  // `Third` is the mail address
  bool Confirmed = false, HasOptionalNode = false, QuickRegistration = false;
  FIELDS(EcsEvent, Login, PasswordCipher, Third, DeviceId, Confirmed, HasOptionalNode, QuickRegistration)
};
struct ExtraFieldEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct SavedLoginEvent : EcsEvent, SharedMarker {
  std::string Login;
  std::vector<std::uint8_t> SavedSecretCipher;
  std::string DeviceId;
  FIELDS(EcsEvent, Login, SavedSecretCipher, DeviceId)
};
struct SignedOutSignal : EcsEvent, SharedMarker {};

// From the server, to the session.

struct LoginChallengeEvent : EcsEvent, SharedMarker {
  std::string Challenge;
  FIELDS(EcsEvent, Challenge)
};
struct LoginFailedEvent : EcsEvent, SharedMarker {
  static constexpr std::int32_t WrongCredentials = 0, TooManyAttempts = 1;
  std::int32_t Code = WrongCredentials;
  FIELDS(EcsEvent, Code)
};
struct SessionTakenEvent : EcsEvent, SharedMarker {};  // the player has signed in on another machine
struct ServerStoppedEvent : EcsEvent, SharedMarker {};
struct ServerMessageEvent : EcsEvent, SharedMarker {
  static constexpr std::string_view Maintenance = "maintenance", Banned = "banned";  // texts that end the game
  std::string Text;
  FIELDS(EcsEvent, Text)
};

// To the login screen: shows the form for sign-in or for registration.
struct ShowSignInSignal : EcsEvent {};
struct NoKnownLoginSignal : EcsEvent {};

/// Keys of the preferences about the last sign-in.
struct SignInPreferences {
  static constexpr std::string_view SavedLogin = "SignIn.Login", SavedSecret = "SignIn.Secret",
                                    SavedEndpoint = "SignIn.Endpoint", Remember = "SignIn.Remember",
                                    SteamSuppressed = "SignIn.SteamSuppressed", Prefill = "SignIn.Prefill";
};

}  // namespace game
