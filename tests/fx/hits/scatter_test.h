/*
 * Makes the ground and the pieces for scatter tests: a box of 50 by 1 by 50, tilted about the X
 * axis around its centre, and an empty prefab.
 */
#pragma once

#include <gtest/gtest.h>

#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

namespace test {

using namespace game;

inline Ref<GameObject> Slope(float degrees) {
  return GameObject::Create("Slope", [&](GameObject& object) {
    object.AddComponent<BoxCollider>()->Size = {50, 1, 50};
    object.GetTransform()->SetRotation(Quaternion::Euler(degrees, 0, 0));
  });
}
inline Ref<GameObject> Stone() {
  return GameObject::Prefab("Stone", [](GameObject&) {});
}

}  // namespace test
