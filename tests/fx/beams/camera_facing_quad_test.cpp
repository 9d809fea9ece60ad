/*
 * Tests where a quad that faces the camera is drawn. One camera at the origin and one quad 10 m in
 * front of it are used for all cases; each case sets the quad's options, runs a frame and checks
 * the matrix in the draw log by transforming the quad's middle and one corner.
 */
#include "fx/beams/camera_facing_quad.h"

#include <gtest/gtest.h>

#include "platform/graphics/draw_log.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"

using namespace game;

static const std::string SpotShader = Shader::Define({.Name = "SpotTest"});

TEST(CameraFacingQuad, FacesTheCameraAndMovesTowardsIt) {
  Runtime runtime;
  Ref<Camera> camera = GameObject::Create("Camera", [](GameObject& object) {
                         object.Tag = "MainCamera";
                         object.AddComponent<Camera>();
                       })->GetComponent<Camera>();
  Ref<CameraFacingQuad> quad = GameObject::Create("Spot")->AddComponent<CameraFacingQuad>();
  quad->DrawMaterial = New<Material>(Shader::Find(SpotShader));
  quad->Size = 0.02f;  // 2 m at this distance
  // Half of the 2 m height is a width of 1 m, so a corner of the centred quad is 0.5 m to the side
  // and 1 m up.
  quad->WidthPercent = 50;
  // The object is turned by 90 degrees so that its own rotation shows: the corner then moves along
  // Z, to 9.5, instead of along X.
  quad->GetTransform()->SetPose({0, 0, 10}, Quaternion::Euler(0, 90, 0));
  struct Case {
    float PivotX, Pull, Margin;
    bool OwnRotation;
    Vector3 Middle, Corner;  // expected positions of the quad's middle, and of its corner at (50, 50)
  };
  // A pull of 3 moves the quad from 10 to 7. A pull of 30 is cut off where the margin of 4 is
  // left, and a margin of 12, more than the distance, allows no pull at all.
  for (const Case& c :
       {Case{0.5f, 0, 0, false, {0, 0, 10}, {-0.5f, 1, 10}},  // faces the camera
        Case{0, 0, 0, false, {0.5f, 0, 10}, {0, 1, 10}},      // the left edge is at the object's position
        Case{0.5f, 3, 0, false, {0, 0, 7}, {-0.5f, 1, 7}},
        Case{0.5f, 30, 4, false, {0, 0, 4}, {-0.5f, 1, 4}},  // stops before it reaches the camera
        Case{0.5f, 3, 12, false, {0, 0, 10}, {-0.5f, 1, 10}}, Case{0.5f, 0, 0, true, {0, 0, 10}, {0, 1, 9.5f}}}) {
    quad->PivotX = c.PivotX;
    quad->MaxCameraPull = c.Pull;
    quad->CameraPullMargin = c.Margin;
    quad->UseOwnRotation = c.OwnRotation;
    runtime.Frame(0.1f);
    const DrawRecord* drawn = nullptr;
    for (const DrawRecord& record : DrawLog::Records()) {
      if (record.Mesh == CameraFacingQuad::QuadMesh()) drawn = &record;
    }
    // Stops the test here if the quad was not drawn, because the pointer is used below.
    ASSERT_TRUE(drawn);
    EXPECT_EQ(drawn->Material, quad->DrawMaterial);
    EXPECT_LT(Vector3::Distance(drawn->Matrix.MultiplyPoint3x4({}), c.Middle), 1e-4f) << c.PivotX << c.Pull;
    EXPECT_LT(Vector3::Distance(drawn->Matrix.MultiplyPoint3x4({50, 50, 0}), c.Corner), 1e-4f) << c.PivotX << c.Pull;
  }
}
