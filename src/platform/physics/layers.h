#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace platform {

/// Names and masks of the 32 layers.
struct LayerMask {
  static int NameToLayer(std::string_view name);  // -1 for an unknown name
  static std::string LayerToName(int layer);      // empty if the layer has no name
  static int GetMask(std::initializer_list<std::string_view> names);
};

/// The layers of the project: their names, and which of them collide.
struct LayerTable {
  std::array<std::string, 32> Names;
  std::array<std::uint32_t, 32> Collides = {};  // a and b collide if bit b of a and bit a of b are set

  bool DoCollide(int a, int b) const;
  void SetCollides(int a, int b, bool value);
};
LayerTable& Layers();  // of this run

}  // namespace platform
