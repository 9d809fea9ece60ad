/*
 * Counts how often a second camera is switched on within one second of small frames. The rate
 * depends on whether the main camera moves, about 40 draws against 20, and must survive switching
 * the component off and on.
 */
#include "extras/fx/screen/auxiliary_camera.h"

#include "fx/vehicle_model/model_parts_world.h"
#include "platform/machine/screen.h"
#include "platform/machine/testing.h"

using namespace test;
using AuxiliaryCameraTest = SceneEffectsTest;

TEST_F(AuxiliaryCameraTest, TheAuxiliaryViewIsDrawnAtItsOwnRate) {
  Ref<Camera> main = MainCamera();
  Ref<AuxiliaryCameraTexture> view =
      Make<AuxiliaryCameraTexture>("View", [](auto& made) { made.ResolutionScale = 0.5f; });
  auto drawn = [&](bool moves) {
    int count = 0;
    // 256 frames of 1/256 s make exactly one second, so the count is a rate per second.
    for (int frame = 0; frame < 256; ++frame) {
      if (moves) main->GetTransform()->Translate({0.1f, 0, 0});
      world.Frame(1 / 256.0f);
      count += view->AuxCamera->Enabled();
    }
    return count;
  };
  EXPECT_NEAR(drawn(true), 40, 5);
  EXPECT_EQ(view->Texture->Width(), Mathf::RoundToInt(static_cast<float>(Screen::Width()) * 0.5f));
  for (int i = 0; i < 4; ++i) {
    view->SetEnabled(false);
    // Disabling destroys the second camera, and enabling has to build a new one.
    EXPECT_FALSE(view->AuxCamera);
    view->SetEnabled(true);
    world.Frame(1 / 256.0f);
  }
  EXPECT_NEAR(drawn(true), 40, 5);
  // The result is ignored: this second lets the rate settle after the movement.
  drawn(false);
  EXPECT_NEAR(drawn(false), 20, 3);
}
