#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace test {

/// A new Ed25519 key; what it gives is in Base64.
class SigningKey {
 public:
  SigningKey();
  std::string PublicHalf() const;
  std::string Pem() const;  // all of it, as a file that openssl reads
  std::string Sign(std::string_view text) const;

 private:
  std::shared_ptr<void> key;
};

}  // namespace test
