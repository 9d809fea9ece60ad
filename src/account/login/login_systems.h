#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To the session, once the server has accepted the password. The hash is no listed field: no debug text shows it.
struct SaveCredentialsEvent : EcsEvent {
  std::string Login;
  FIELDS(EcsEvent, Login)
  std::vector<std::uint8_t> Hash;
};
struct ForgetCredentialsEvent : EcsEvent {};

/// From the server: the forms get a further field, for the answer to this question.
struct ExtraFieldRequestEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};

struct PasswordQuery : EcsEvent {  // to the login screen; no listed field, so that no debug text shows it
  std::string Text;
};

// To the server, on the session.
struct ExtraFieldRenewEvent : EcsEvent, SharedMarker {};  // asks for another question
struct VersionFileEvent : EcsEvent, SharedMarker {
  std::string Text;  // a number; empty for an installation without one
  FIELDS(EcsEvent, Text)
};
struct SettingChangedEvent : EcsEvent, SharedMarker {  // whether the player wants news by mail
  bool Value = false;
  FIELDS(EcsEvent, Value)
};

/// On the session: what the server knows of that wish.
struct NewsSettingComponent : PlainComponent, SharedMarker {
  bool Value = true;
  FIELDS(PlainComponent, Value)
};

/// The rest of the first argument that begins with the prefix and "=".
std::string CommandLineValue(std::string_view prefix, std::string_view fallback);
std::string PrefillValue();  // the name that the sign-in form starts with
void ForgetCredentials();

}  // namespace game
