/*
 * Checks two components that write a value into a UI material when a frame runs. One makes an
 * image take over another's type and gives it a material of its own to hold the value; the other
 * derives its value from the canvas groups around it.
 */
#include "extras/fx/vehicle_model/materials/image_material.h"

#include "fx/vehicle_model/model_parts_world.h"
#include "platform/graphics/light.h"
#include "platform/machine/testing.h"

using namespace test;
using ImageMaterialTest = SceneEffectsTest;

TEST_F(ImageMaterialTest, AnImageCopiesAnotherWithItsOwnMaterial) {
  Ref<Image> source = Make<Image>("Source"), target = Make<Image>("Target");
  source->SetType(ImageType::Filled);
  Ref<Material> before = target->Material();
  Ref<ImageMaterialSync> sync = Make<ImageMaterialSync>("Sync", [&](ImageMaterialSync& made) {
    made.TargetImage = target;
    made.SourceImage = source;
    made.Value = 0.5f;
  });
  world.Frame();
  EXPECT_EQ(target->Type(), ImageType::Filled);
  EXPECT_NE(target->Material(), before);
  EXPECT_EQ(target->Material()->GetFloat(ImageMaterialSync::ValueName), 0.5f);
  // 1.5 is cut to 1, and reaching 1 also ends the sync, so the later 0.5 is not copied.
  sync->Value = 1.5f;
  world.Frame();
  EXPECT_EQ(target->Material()->GetFloat(ImageMaterialSync::ValueName), 1);
  sync->Value = 0.5f;
  world.Frame();
  EXPECT_EQ(target->Material()->GetFloat(ImageMaterialSync::ValueName), 1) << "it has ended";

  Ref<GameObject> panel = GameObject::Create("Panel");
  panel->AddComponent<CanvasGroup>()->Alpha = 0.5f;
  Ref<GameObject> inner = panel->Child("Inner");
  inner->AddComponent<CanvasGroup>()->Alpha = 0.5f;
  inner->AddComponent<Image>();
  Ref<CanvasAlphaMaterial> faded = inner->AddComponent<CanvasAlphaMaterial>();
  world.Frame();
  // The nested alphas multiply to 0.5 * 0.5 = 0.25, and the result matches the remainder, 1 - 0.25
  // = 0.75.
  EXPECT_EQ(faded->Material->GetFloat(CanvasAlphaMaterial::ValueName), 0.75f);
}
