/*
 * Turns signs to the camera in two ways and checks their forward direction after one frame:
 * through a pivot put between the sign and its parent, and directly.
 */
#include "fx/motion/object_facing.h"

#include "fx/vehicle_model/model_parts_world.h"
#include "render/postfx/fx_scene.h"

using namespace test;
using ObjectFacingTest = SceneEffectsTest;

TEST_F(ObjectFacingTest, PivotTurnsItsObjectTowardsTheCamera) {
  Ref<Transform> camera = MainCamera()->GetTransform();
  camera->SetEulerAngles({0, 90, 0});
  Ref<GameObject> parent = GameObject::Create("Parent");
  Ref<CameraFacingPivot> sign = parent->Child("Sign")->AddComponent<CameraFacingPivot>();
  world.Frame();
  ASSERT_TRUE(sign->Pivot);
  EXPECT_EQ(sign->Pivot->GetTransform()->Parent(), parent->GetTransform());
  // A camera turned by 90 degrees looks along +X, so the sign has to face -X.
  EXPECT_LT(Vector3::Distance(sign->GetTransform()->Forward(), Vector3::Left), 1e-5f);
}

using LookAtCameraTest = FxScene;

TEST_F(LookAtCameraTest, SignTurnsTowardsTheCamera) {
  view->GetTransform()->SetPosition({3, 4, 0});
  Ref<LookAtCamera> sign = GameObject::Create("Sign")->AddComponent<LookAtCamera>();
  Frame();
  // From the origin to (3, 4, 0) the distance is 5, giving (0.6, 0.8). With YawOnly the height is
  // dropped and (1, 0) remains.
  EXPECT_THAT(sign->GetTransform()->Forward(), IsAbout(0.6f, 0.8f));
  sign->YawOnly = true;
  Frame();
  EXPECT_THAT(sign->GetTransform()->Forward(), IsAbout(1, 0));
}
