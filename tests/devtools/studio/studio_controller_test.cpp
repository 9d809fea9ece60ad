/*
 * Drives the studio by keys and mouse and checks the vehicle, its labels, the cameras and the
 * screenshot file. Each test begins with a freshly loaded scene, and the steps inside a test build
 * on each other, since a key moves on from the current choice. Keys go through Hit, which runs a
 * few frames before the result is read.
 */
#include "devtools/studio/studio_controller.h"

#include "devtools/studio/studio_test.h"
#include "platform/core/testing.h"
#include "platform/graphics/render_texture.h"
#include "render/materials/paint_shader.h"

namespace game {
namespace {

class StudioControllerTest : public StudioTest {
 protected:
  StudioControllerTest() { LoadStudio(); }
};

TEST_F(StudioControllerTest, KeysChangePartsAndPaint) {
  const StudioVehicle& vehicle = The<StudioVehicle>();
  const StudioLabels& labels = The<StudioController>().Labels;
  const auto mountHeight = [&] { return vehicle.MountedPart->GetTransform()->Position().Y; };
  EXPECT_FLOAT_EQ(mountHeight(), 1.6f);
  const Ref<GameObject> first = vehicle.BasePart;
  Hit(KeyCode::Delete);
  Hit(KeyCode::Home);
  Hit(KeyCode::PageDown);
  // Changing the hull destroys the old part, so the reference to it tests false.
  EXPECT_FALSE(first);
  // The turret follows the mount of the new hull, from 1.6 up to 2.
  EXPECT_FLOAT_EQ(mountHeight(), 2);
  EXPECT_EQ(labels.BaseLabel->Content() + ", " + labels.MountedLabel->Content(), "Heavy hull, Heavy turret");
  const auto material = VehiclePaintUtil::FindPaintMaterial(VehiclePartRenderers::FindInPartA(vehicle.BasePart));
  // The hull was replaced before the paint changed, so the colour must be on the new part.
  EXPECT_EQ(Color32(material->GetColor(PaintShaderIds::PaintColor)), The<StudioCatalogue>().PaintList[2]->Color);
  Hit(KeyCode::Home);
  EXPECT_EQ(labels.BaseLabel->Content(), "Medium hull");

  The<StudioController>().DisableInput();
  Hit(KeyCode::End);
  EXPECT_EQ(labels.BaseLabel->Content(), "Medium hull");
}

TEST_F(StudioControllerTest, HiddenPartsCanBePainted) {
  const VehicleSelector& selector = The<VehicleSelector>();
  StudioController& controller = The<StudioController>();
  // Both keys are pressed in each round, and the visible parts go through mounted only, base only
  // and both.
  for (std::pair shown : {std::pair(false, true), {true, false}, {true, true}}) {
    Hit(KeyCode::Q);
    Hit(KeyCode::Insert);
    EXPECT_EQ(std::pair(selector.BaseVisible(), selector.MountedVisible()), shown);
    EXPECT_EQ(controller.Labels.BaseLabel->GetGameObject()->ActiveSelf(), shown.first);
  }
  controller.SelectView(2);
  // The rejected number must leave view 2 selected, as the last checks show.
  EXPECT_THROW(controller.SelectView(4), ArgumentRangeError);
  Hit(KeyCode::Q);
  EXPECT_FALSE(selector.BaseVisible() || selector.MountedVisible() || controller.ViewObject1->ActiveSelf());
  EXPECT_TRUE(controller.ViewObject2->ActiveSelf());
}

TEST_F(StudioControllerTest, TheMouseOrATimerTurnsTheCamera) {
  OrbitCamera& orbit = The<OrbitCamera>();
  // Turns the camera only while the button is down; the axes keep their values after its release.
  const auto drag = [&](float x, float y) {
    SetAxis("MouseX", x), SetAxis("MouseY", y);
    PressMouse(1);
    runtime.Frame(0.05f);
    ReleaseMouse(1);
    runtime.Frame(0.05f);
  };
  const float yaw = orbit.Yaw, pitch = orbit.Pitch;
  drag(2, 1);
  // Yaw gains 5 degrees per unit, and pitch loses 2.4.
  EXPECT_NEAR(orbit.Yaw, yaw + 10, 1e-3);
  EXPECT_NEAR(orbit.Pitch, pitch - 2.4f, 1e-3);
  drag(0, 50);
  // 50 units would lower the pitch by 120 degrees, but it stops at -20.
  EXPECT_EQ(orbit.Pitch, -20);

  Hit(KeyCode::F4);
  const float before = orbit.Yaw;
  runtime.Frame(1);
  // One second of automatic rotation adds 15 degrees, and the next drag ends it, even without
  // movement.
  EXPECT_NEAR(orbit.Yaw, before + 15, 0.01);
  drag(0, 0);
  EXPECT_FALSE(orbit.AutoRotate);
  drag(0, 0);
  EXPECT_NEAR(orbit.Pitch, -20, 0.01) << "the next drag keeps the negative angle";

  Hit(KeyCode::R);
  Hit(KeyCode::T);
  EXPECT_THAT(The<StudioController>().Labels.PoseLabel->Content(), testing::HasSubstr("(6.00, 4.00, 8.00)"));
  Hit(KeyCode::G);
  EXPECT_FALSE(orbit.Enabled());
  EXPECT_TRUE(The<StudioCameraRig>().AltControl->Enabled());
  Hit(KeyCode::G);
  drag(10, 50);
  const Quaternion view = orbit.GetTransform()->Rotation();
  Hit(KeyCode::G);
  EXPECT_LT(Quaternion::Angle(orbit.GetTransform()->Rotation(), view), 0.1f) << "the free camera starts with this view";
  // A drag without movement would reveal a jump if the free camera started from angles of its own.
  drag(0, 0);
  EXPECT_LT(Quaternion::Angle(orbit.GetTransform()->Rotation(), view), 0.1f);
}

TEST_F(StudioControllerTest, AScreenshotHasFourTimesTheSizeOfTheScreen) {
  Resize(64, 36);
  Hit(KeyCode::Space);
  Hit(KeyCode::Space);
  // Counted before the screenshot, so that a texture it fails to release shows up as a difference.
  const std::size_t textures = LiveObjects<Texture2D>() + LiveObjects<RenderTexture>();
  Hit(KeyCode::P);
  const auto files = Directory::Files(InStudio("screenshots"));
  ASSERT_EQ(files.size(), 1u);
  const std::optional<ImageData> picture = ReadImage(File::ReadAllBytes(files[0]));
  ASSERT_TRUE(picture);
  // Four times 64 by 36.
  EXPECT_EQ(std::tuple(picture->Width, picture->Height), std::tuple(256, 144));
  EXPECT_EQ(picture->Pixels.back(), Color32(255, 255, 255));
  EXPECT_EQ(LiveObjects<Texture2D>() + LiveObjects<RenderTexture>(), textures);
  // A target left on the camera would keep it from drawing to the screen.
  EXPECT_FALSE(Camera::Main()->TargetTexture);

  for (const char* camera : {"Plain", "Comparing", "Sky"}) {
    Hit(KeyCode::Space);
    EXPECT_EQ(Camera::Main()->Name(), camera);
    // The search finds active objects only, so the other cameras must be switched off.
    EXPECT_EQ(Object::FindObjectsOfType<Camera>().size(), 1u);
  }
}

}  // namespace
}  // namespace game
