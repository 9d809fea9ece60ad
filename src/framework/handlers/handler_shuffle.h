#pragma once

#include <cstdint>
#include <string_view>

namespace game {

/// With SHUFFLE_HANDLERS=seed in the environment, handlers run in another order wherever neither a phase nor After<>()
/// decides it. Tests use it to find handlers that rely on others without saying so.
struct HandlerShuffle {
  static bool IsOn();
  static std::uint32_t RankOf(std::string_view name);
};

}  // namespace game
