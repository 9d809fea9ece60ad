/*
 * Switches the scaled rendering of a camera on and off and checks, frame by frame, the target's
 * size and the removal of the helper components.
 */
#include "render/camera/render_scale_camera.h"

#include <gtest/gtest.h>

#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(RenderScaleCamera, RendersASmallerPicture) {
  Runtime runtime;
  Ref<Camera> camera = GameObject::Create("Camera")->AddComponent<Camera>();
  RenderScaleCamera::Apply(camera, true);
  RenderScaleCamera::Apply(camera, true);
  ASSERT_EQ(camera->GetComponents<RenderScaleCamera>().size(), 1u);
  Ref<RenderScaleCamera> scaled = camera->GetComponent<RenderScaleCamera>();
  runtime.Frame(0.1f);
  EXPECT_EQ(scaled->Target->Width(), 1344);
  EXPECT_EQ(scaled->Target->Height(), 756);
  EXPECT_TRUE(scaled->Target->IsCreated());
  EXPECT_FALSE(camera->TargetTexture);  // between frames, the camera uses the whole screen
  ScreenData().Width = 1366;
  ScreenData().Height = 768;
  runtime.Frame(0.1f);
  // The target follows the new screen size at a scale of 0.7, rounded down: 956.2 becomes 956 and
  // 537.6 becomes 537.
  EXPECT_EQ(scaled->Target->Width(), 956);
  EXPECT_EQ(scaled->Target->Height(), 537);

  // Fetched while the component still exists; both references must turn false once it is switched
  // off and a frame has run.
  Ref<RenderScalePresenter> presenter = scaled->Presenter;
  RenderScaleCamera::Apply(camera, false);
  runtime.Frame(0.1f);
  EXPECT_FALSE(presenter);
  EXPECT_FALSE(scaled);
}
