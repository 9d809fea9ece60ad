/*
 * Gives an image a shared material and checks that tinting leaves the shared one untouched.
 */
#include "extras/ui/looks/material_tint.h"

#include <gtest/gtest.h>

#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/image.h"

using namespace game;

namespace {

// The shader needs a _Color property, since the test reads the tint back through the material's
// colour.
const std::string TintShader =
    Shader::Define({.Name = "Tint", .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)}}});

}  // namespace

TEST(MaterialTint, TintsOnlyTheMaterialOfItsOwnGraphic) {
  Runtime runtime;
  Ref<Material> shared = New<Material>(Shader::Find(TintShader));
  Ref<Image> image;
  GameObject::Create("Icon", [&](GameObject& object) {
    image = object.AddComponent<Image>();
    image->SetMaterial(shared);
    object.AddComponent<MaterialTint>();
  });
  image->SetColor(Color(1, 0, 0, 1));
  runtime.Frame(0.1f);
  // After the frame the image has a material of its own: it is red, while the shared one is still
  // white.
  EXPECT_EQ(image->Material()->Color(), Color(1, 0, 0, 1));
  EXPECT_EQ(shared->Color(), Color(1, 1, 1, 1));
}
