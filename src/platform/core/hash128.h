#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "platform/core/fields.h"

namespace platform {

/// The version of a file, 32 hexadecimal digits as text.
struct Hash128 {
  std::uint64_t High = 0, Low = 0;

  static Hash128 Parse(std::string_view text);  // an empty text gives zeros; throws FormatError
  std::string ToText() const;
  auto operator<=>(const Hash128&) const = default;
};

template <>
struct KindFor<Hash128> : TextKind<Hash128, &Hash128::Parse> {};

}  // namespace platform
