#pragma once

#include <cstdint>
#include <span>

#include "framework/framework.h"

namespace game {

/// SHA-256, as 64 hexadecimal digits in lower case.
std::string Sha256(std::span<const std::uint8_t> bytes);

/// Whether the owner of the key's secret half has signed the text: Ed25519, key and signature in Base64.
bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);

}  // namespace game
