/*
 * Generates an Ed25519 key with OpenSSL and gives out its public half, its PEM text and
 * signatures. The constructor makes the key and the other methods only use it, so their order is
 * free.
 */
#include "support/signing_key.h"

#include <openssl/evp.h>
#include <openssl/pem.h>

#include <array>

#include "platform/core/base64.h"

namespace test {

static EVP_PKEY* KeyOf(const std::shared_ptr<void>& key) { return static_cast<EVP_PKEY*>(key.get()); }

// The pointer has no type, so the deleter casts it back. Copies share one key, and the last one
// frees it.
SigningKey::SigningKey()
    : key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"),
          [](void* key) { EVP_PKEY_free(static_cast<EVP_PKEY*>(key)); }) {}

std::string SigningKey::PublicHalf() const {
  std::array<std::uint8_t, 32> bytes;
  std::size_t length = bytes.size();
  EVP_PKEY_get_raw_public_key(KeyOf(key), bytes.data(), &length);
  return platform::Base64::Encode(bytes);
}

std::string SigningKey::Pem() const {
  BIO* file = BIO_new(BIO_s_mem());
  PEM_write_bio_PrivateKey(file, KeyOf(key), nullptr, nullptr, 0, nullptr, nullptr);
  char* text = nullptr;
  const auto length = static_cast<std::size_t>(BIO_get_mem_data(file, &text));
  // The text belongs to the BIO, so it is copied before BIO_free.
  std::string pem(text, length);
  BIO_free(file);
  return pem;
}

std::string SigningKey::Sign(std::string_view text) const {
  std::array<std::uint8_t, 64> signature;
  std::size_t length = signature.size();
  EVP_MD_CTX* context = EVP_MD_CTX_new();
  // Ed25519 hashes the message itself, so no digest is named.
  EVP_DigestSignInit(context, nullptr, nullptr, nullptr, KeyOf(key));
  EVP_DigestSign(context, signature.data(), &length, reinterpret_cast<const unsigned char*>(text.data()), text.size());
  EVP_MD_CTX_free(context);
  return platform::Base64::Encode(signature);
}

}  // namespace test
