#pragma once

#include "services/crypto/ciphers.h"

namespace game {

/// The practice server's key pair, created once per process. The game encrypts passwords with it.
struct SignInKey {
  static const RsaKey& Own();
  static std::optional<Bytes> Decrypt(ByteView cipher);  // empty if it was encrypted with another key
};

}  // namespace game
