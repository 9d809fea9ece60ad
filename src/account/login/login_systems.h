#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To the session, once the server has accepted the password. `Hash` is not in FIELDS, so that no debug text shows it.
struct SaveCredentialsEvent : EcsEvent {
  std::string Login;
  FIELDS(EcsEvent, Login)
  std::vector<std::uint8_t> Hash;
};
struct ForgetCredentialsEvent : EcsEvent {};

/// From the server: adds a field to the forms, for the answer to this question.
struct ExtraFieldRequestEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};

struct PasswordQuery : EcsEvent {  // to the login screen; `Text` is not in FIELDS, so that no debug text shows it
  std::string Text;
};

// To the session, and forwarded to the server.
struct ExtraFieldRenewEvent : EcsEvent, SharedMarker {};  // asks for another question
struct VersionFileEvent : EcsEvent, SharedMarker {
  std::string Text;  // version number of the installation; empty if unknown
  FIELDS(EcsEvent, Text)
};
struct SettingChangedEvent : EcsEvent, SharedMarker {  // whether the player wants news by mail
  bool Value = false;
  FIELDS(EcsEvent, Value)
};

/// On the session: whether the player wants news by mail, as known to the server.
struct NewsSettingComponent : PlainComponent, SharedMarker {
  bool Value = true;
  FIELDS(PlainComponent, Value)
};

/// Returns the value of the first command-line argument that begins with the prefix and "=".
std::string CommandLineValue(std::string_view prefix, std::string_view fallback);
std::string PrefillValue();  // the name in the sign-in form when it opens
void ForgetCredentials();

}  // namespace game
