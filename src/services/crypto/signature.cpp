/*
 * Hashes bytes and checks signatures through OpenSSL, without keeping any state between calls.
 */
#include "services/crypto/signature.h"

#include <openssl/evp.h>

#include "platform/core/base64.h"
#include "services/crypto/ciphers.h"

namespace game {

std::string Sha256(std::span<const std::uint8_t> bytes) { return ToLower(Crypto::ToHex(Crypto::Sha256(bytes))); }

bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature) {
  std::vector<std::uint8_t> keyBytes = Base64::Decode(publicKey), signatureBytes = Base64::Decode(signature);
  std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, keyBytes.data(), keyBytes.size()), &EVP_PKEY_free);
  // A key of the wrong length for Ed25519 gives null here and throws, while a signature that does
  // not match makes the function return false.
  if (!key) throw FormatError("not a public key: " + std::string(publicKey));
  std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> check(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  // Ed25519 hashes the text itself, so no digest is named and the whole text goes into one call.
  // The comparison with 1 matters, because the library can report an error as a negative number,
  // which would otherwise count as true.
  return EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(check.get(), signatureBytes.data(), signatureBytes.size(),
                          reinterpret_cast<const unsigned char*>(text.data()), text.size()) == 1;
}

}  // namespace game
