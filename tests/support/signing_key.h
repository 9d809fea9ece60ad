#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace test {

/// A new Ed25519 key. Signatures and the public key are in Base64.
class SigningKey {
 public:
  SigningKey();
  std::string PublicHalf() const;
  std::string Pem() const;  // the private key as a PEM file for openssl
  std::string Sign(std::string_view text) const;

 private:
  std::shared_ptr<void> key;
};

}  // namespace test
