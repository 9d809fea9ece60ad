#pragma once

#include "services/crypto/ciphers.h"

namespace game {

/// Hashes and encrypts passwords for the server. A key text is "modulus:exponent", both in Base64.
struct CredentialCodec {
  static Bytes HashBytes(std::string_view text);
  static std::string HashTextToBase64(std::string_view text);
  static std::string HashToBase64(ByteView bytes);
  static Bytes Concat(ByteView a, ByteView b);
  static Bytes Xor(ByteView a, ByteView b);  // throws ArgumentError for unequal lengths

  /// Proves that the player knows the password, without sending the password. The challenge is 32 bytes in Base64.
  static std::string ChallengeAnswer(std::string_view challenge, std::string_view password);
  static std::string ChallengeAnswer(std::string_view challenge, ByteView passwordHash);
  static Bytes EncryptWithKey(std::string_view keyText, ByteView data);
  static std::string EncodeWithKey(std::string_view keyText, ByteView data);
};

/// Scrambles a password's hash for the preferences: it is useless without the server's key. Throws DivideByZeroError
/// for an empty key.
std::string ScrambleForStorage(ByteView key, ByteView data);

/// Names this machine in requests to the server.
struct DeviceId {
  static std::string Get();
  static void Set(std::string_view text);  // replaces the machine's own id
};

}  // namespace game
