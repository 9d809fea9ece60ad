#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The player has signed out; to the session.
struct SignedOutSignal : EcsEvent, SharedMarker {};

/// What the preferences keep of the last sign-in.
struct SignInPreferences {
  static constexpr std::string_view SavedLogin = "SignIn.Login", SavedSecret = "SignIn.Secret",
                                    Remember = "SignIn.Remember", SteamSuppressed = "SignIn.SteamSuppressed";
};

}  // namespace game
