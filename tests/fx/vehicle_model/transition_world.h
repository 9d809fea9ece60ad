/*
 * Common ground for tests of material effects driven by curves: the fixture reads back two shader
 * values together, so that a test can compare them with numbers worked out by hand.
 */
#pragma once

#include "fx/vehicle_model/materials/curve_material.h"
#include "fx/vehicle_model/model_world.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/graphics/texture.h"

namespace test {

using namespace game;

class TransitionTest : public ModelTest {
 protected:
  TransitionTest() : ModelTest({"StagedMaterialAnimationSystem"}) {}

  static std::pair<float, float> Values(const Material& material) {
    return {material.GetFloat(CurveMaterialBase::FirstValueId), material.GetFloat(CurveMaterialBase::SecondValueId)};
  }
  // Value equals time from 0 to 1, so 0.5 s gives 0.5.
  const AnimationCurve straight = AnimationCurve::Linear(0, 0, 1, 1);
  const Ref<Texture> noise = New<Texture2D>(2, 2);
};

}  // namespace test
