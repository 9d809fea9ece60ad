/*
 * Holds one table per run with the layer names and a symmetric 32 × 32 bit matrix of collisions,
 * from which names are turned into indexes and masks.
 */
#include "platform/physics/layers.h"

#include <algorithm>

#include "platform/core/per_run.h"

namespace platform {

LayerTable& Layers() {
  static PerRun<LayerTable> layers;
  return layers;
}

static bool IsLayer(int layer) { return layer >= 0 && layer < 32; }

bool LayerTable::DoCollide(int a, int b) const { return IsLayer(a) && IsLayer(b) && (Collides[a] >> b & 1); }

void LayerTable::SetCollides(int a, int b, bool value) {
  if (!IsLayer(a) || !IsLayer(b)) return;
  // Both rows are written because DoCollide reads just the row of its first argument.
  for (auto [from, to] : {std::pair(a, b), std::pair(b, a)}) {
    std::uint32_t bit = 1u << to;
    Collides[from] = value ? Collides[from] | bit : Collides[from] & ~bit;
  }
}

int LayerMask::NameToLayer(std::string_view name) {
  const auto& names = Layers().Names;
  auto found = std::find(names.begin(), names.end(), name);
  // Unnamed layers hold empty strings, so an empty name would otherwise match the first of them.
  return name.empty() || found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

std::string LayerMask::LayerToName(int layer) { return IsLayer(layer) ? Layers().Names[layer] : std::string(); }

int LayerMask::GetMask(std::initializer_list<std::string_view> names) {
  std::uint32_t mask = 0;
  for (std::string_view name : names) {
    // Names at 3 and 5 give 8 | 32 = 40; unknown names add nothing.
    if (int layer = NameToLayer(name); layer >= 0) mask |= 1u << layer;
  }
  return static_cast<int>(mask);
}

}  // namespace platform
