#pragma once

#include <cstdint>
#include <span>

namespace test {

/// Lets the client read anything: the first byte chooses between whole blocks and single codecs. Nothing but an Error
/// may come of it.
void FuzzProtocol(std::span<const std::uint8_t> data);

}  // namespace test
