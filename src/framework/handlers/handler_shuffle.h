#pragma once

#include <cstdint>
#include <string_view>

namespace game {

/// Changes the order of handlers if the environment variable SHUFFLE_HANDLERS contains a seed. Phases and After<>()
/// still apply. Tests use it to find handlers that need an order without declaring it.
struct HandlerShuffle {
  static bool IsOn();
  static std::uint32_t RankOf(std::string_view name);
};

}  // namespace game
