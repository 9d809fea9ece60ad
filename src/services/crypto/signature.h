#pragma once

#include <cstdint>
#include <span>

#include "framework/framework.h"

namespace game {

/// Returns the SHA-256 hash as 64 hexadecimal digits in lower case.
std::string Sha256(std::span<const std::uint8_t> bytes);

/// Whether the text was signed with the private key that belongs to `publicKey`: Ed25519, key and signature in Base64.
bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);

}  // namespace game
