#pragma once

#include <cstdint>
#include <span>

#include "framework/framework.h"

namespace game {

using Bytes = std::vector<std::uint8_t>;
using ByteView = std::span<const std::uint8_t>;

inline ByteView BytesOf(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

/// Thrown if the library rejects a key or a message.
struct CryptographyError : Error {
  using Error::Error;
};

struct Crypto {
  static Bytes RandomBytes(std::size_t count);  // secure enough for keys
  static Bytes Sha256(ByteView data);
  static Bytes Md5(ByteView data);              // to tell files apart, not for security
  static std::string ToHex(ByteView data);      // upper case
  static Bytes FromHex(std::string_view text);  // an odd number of digits gets a leading 0; throws FormatError
};

enum class RsaPadding { Pkcs1, Oaep };

/// Holds the public half of an RSA key, or both halves. Numbers are big-endian.
class RsaKey {
 public:
  RsaKey(ByteView modulus, ByteView exponent);  // throws ArgumentError unless both are positive
  static RsaKey Generate(unsigned bits = 2048);

  Bytes Modulus() const;
  Bytes Exponent() const;
  Bytes Encrypt(ByteView data, RsaPadding padding) const;
  Bytes Decrypt(ByteView data, RsaPadding padding) const;

 private:
  explicit RsaKey(void* made);
  std::shared_ptr<void> key;
};

/// Encrypts and decrypts with AES-256 in CCM mode, without associated data. The tag follows the cipher text.
struct AesCcm {
  static constexpr std::size_t KeySize = 32, NonceSize = 12, TagSize = 8;
  static Bytes Encrypt(ByteView key, ByteView nonce, ByteView plain);
  // Throws CryptographyError if the message was altered.
  static Bytes Decrypt(ByteView key, ByteView nonce, ByteView sealed);
};

}  // namespace game
