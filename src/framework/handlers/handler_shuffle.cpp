#include "framework/handlers/handler_shuffle.h"

#include <cstdlib>

namespace game {

static const char* const seed = std::getenv("SHUFFLE_HANDLERS");

bool HandlerShuffle::IsOn() { return seed && *seed; }

std::uint32_t HandlerShuffle::RankOf(std::string_view name) {
  std::uint32_t hash = 2166136261u;  // FNV-1a
  auto add = [&](std::string_view text) {
    for (char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
  };
  add(seed);
  add(name);
  return hash ^ hash >> 15;
}

}  // namespace game
