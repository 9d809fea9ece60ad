#pragma once

#include <cstdint>
#include <span>

namespace test {

/// Lets the client read arbitrary data. The first byte chooses between whole blocks and single codecs. Only exceptions
/// of type Error are allowed.
void FuzzProtocol(std::span<const std::uint8_t> data);

}  // namespace test
