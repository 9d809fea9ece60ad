#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace platform {

/// Names of the 32 layers, and masks of them.
struct LayerMask {
  static int NameToLayer(std::string_view name);  // −1 for an unknown one
  static std::string LayerToName(int layer);      // empty for one without a name
  static int GetMask(std::initializer_list<std::string_view> names);
};

/// The layers of the project: their names, and which of them collide.
struct LayerTable {
  std::array<std::string, 32> Names;
  std::array<std::uint32_t, 32> Collides = {};  // bit b of a, and bit a of b

  bool DoCollide(int a, int b) const;
  void SetCollides(int a, int b, bool value);
};
LayerTable& Layers();  // of this run

}  // namespace platform
