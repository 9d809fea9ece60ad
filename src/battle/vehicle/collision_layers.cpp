/*
 * Compares the project's collision settings with a table of expected layer pairs at start-up, and
 * moves objects to another layer for a limited time. The table is cleared, filled and then
 * verified in that order.
 */
#include "battle/vehicle/collision_layers.h"

#include "framework/install.h"
#include "platform/physics/layers.h"
#include "platform/physics/physics.h"

namespace game {

INSTALL("BattleInstaller.RegisterServices", 1, PhysicsLayers::SetupCollisionMatrix);

static std::array<bool, 32 * 32> expected;

void PhysicsLayers::SetupCollisionMatrix() {
  expected = {};
  SetCollides(0, {11, 0});
  SetCollides(11, {15, 11});
  SetCollides(16, {17});
  SetCollides(20, {20});
  SetCollides(14, {26});
  SetCollides(8, {11, 20, 8});
  SetCollides(9, {9, 11});
  SetCollides(10, {10, 11});
  VerifyCollisionMatrix();
}

void PhysicsLayers::SetCollides(int layer, std::initializer_list<int> layers) {
  for (int other : layers) At(expected, Index(layer, other)) = true;
}

void PhysicsLayers::VerifyCollisionMatrix() {
  for (int a = 0; a < 32; ++a) {
    for (int b = 0; b < 32; ++b) {
      if (LayerMask::LayerToName(a).empty() || LayerMask::LayerToName(b).empty()) continue;
      // A pair counts in either order: the table sets 0 with 11 but not 11 with 0, and both must
      // collide.
      bool collide = expected[Index(a, b)] || expected[Index(b, a)];
      // The engine stores which pairs are ignored, so unequal values mean that the settings agree.
      if (collide != Physics::GetIgnoreLayerCollision(a, b)) continue;
      throw InvalidOperationError(
          FormatText("the layers {0} and {1} {2} collide", a, b, collide ? "must" : "must not"));
    }
  }
}

template <int Layer>
void TemporaryLayer<Layer>::Apply() {
  for (const Ref<GameObject>& object : objects) {
    // Saved in the order of `objects`, so that both lists share an index.
    saved.push_back(object->Layer);
    object->Layer = Layer;
  }
}

template <int Layer>
void TemporaryLayer<Layer>::Restore() {
  // An object listed twice saves its own layer first and the temporary one second, so its own
  // layer must be written last.
  for (std::size_t i = saved.size(); i-- > 0;) {  // in reverse, because an object can be in the list twice
    if (objects[i]) objects[i]->Layer = saved[i];
  }
}

template class TemporaryLayer<2>;
template class TemporaryLayer<23>;

}  // namespace game
