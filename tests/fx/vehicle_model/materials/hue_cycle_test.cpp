/*
 * Checks how the hue cycle wraps at the end of the colour circle.
 */
#include "fx/vehicle_model/materials/hue_cycle.h"

#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"
#include "render/materials/paint_shader.h"

using namespace game;

static const std::string HueShader = Shader::Define({.Name = "HueTest"});

TEST(HueCycle, CycleRestartsAtRed) {
  Runtime runtime;
  auto cycle = GameObject::Create("Paint")->AddComponent<HueCycleMaterials>();
  Ref<Material> paint = New<Material>(Shader::Find(HueShader));
  cycle->AddMaterial(paint);
  // Fixes the starting hue just below the end. The first frame shows it unchanged; the second
  // passes 1 and starts at exactly 0, without carrying the remainder over.
  Random::Script({0.99});
  runtime.Frame(0.02f);
  EXPECT_EQ(paint->GetColor(PaintShaderIds::PaintColor), Color::HSVToRGB(0.99f, 1, 1));
  runtime.Frame(0.02f);
  EXPECT_EQ(paint->GetColor(PaintShaderIds::PaintColor), Color::HSVToRGB(0, 1, 1));
}
