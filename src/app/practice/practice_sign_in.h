#pragma once

#include "services/crypto/ciphers.h"

namespace game {

/// Whoever knows the password is let in, under any name but those that were registered with one of their own.
struct PracticeAccess {
  static constexpr std::string_view DefaultLogin = "player", Password = "practice";
  static const RsaKey& Key();  // of the server; made once in a process
  static std::optional<Bytes> Decrypt(ByteView cipher);  // none: it was not meant for this server

  /// The game fills in its own sign-in form, once, while no person can. Off unless the program says so.
  static bool& SignsInByItself();
};

}  // namespace game
