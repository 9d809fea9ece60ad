#pragma once

#include "framework/framework.h"

namespace game {

/// Checks at start-up that the project's layers collide as the game expects.
class PhysicsLayers {
 public:
  static void SetupCollisionMatrix();   // fills the expected table and verifies it
  static void VerifyCollisionMatrix();  // throws InvalidOperationError at the first difference
  static void SetCollides(int layer, std::initializer_list<int> layers);
  static constexpr int Index(int a, int b) { return a * 32 + b; }
};

/// Moves objects to another layer until it is destroyed, so that rays ignore them.
template <int Layer>
class TemporaryLayer {
 public:
  TemporaryLayer() = default;
  explicit TemporaryLayer(std::vector<Ref<GameObject>> objects) : objects(std::move(objects)) { Apply(); }
  TemporaryLayer(TemporaryLayer&& other) noexcept
      : objects(std::exchange(other.objects, {})), saved(std::exchange(other.saved, {})) {}
  TemporaryLayer& operator=(TemporaryLayer&&) = delete;
  ~TemporaryLayer() { Restore(); }

 private:
  void Apply();
  void Restore();

  std::vector<Ref<GameObject>> objects;
  std::vector<int> saved;
};
extern template class TemporaryLayer<2>;
extern template class TemporaryLayer<23>;

using LayerOverride = TemporaryLayer<2>;  // no ray hits this layer
using SecondaryLayerOverride = TemporaryLayer<23>;

}  // namespace game
