/*
 * Drives the player's own vehicle through a practice map and checks what the map and the vehicle
 * leave on screen: decoration, water, shadows, marks and the launch pad. The fixture sets the
 * graphics settings, lets the autopilot press play and waits until the vehicle can be driven. The
 * tests then move the body or press keys, run on and read the objects of the scene. Own() may only
 * be used after EnterBattle has succeeded.
 */
#include <gmock/gmock.h>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "app/maps/practice_map.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/graphics/light.h"
#include "platform/machine/testing.h"
#include "platform/ui/image.h"
#include "practice/practice_rules.h"
#include "render/decals/impact_mark.h"
#include "render/scenery/mesh_combiner.h"
#include "render/shadows/projected_shadows.h"
#include "render/water/reflective_water.h"
#include "render/water/water_material.h"

using namespace game;

namespace {

// Matches only when all four components are present. Waiting for such a node thus means that the
// vehicle is shown, has a body and accepts control.
struct DrivingNode : Node {
  Has<PartsShownMarker> Shown;
  Has<RigidbodyComponent> Body;
  Has<DriveInputComponent> Own;
  Has<ControlEnabledComponent> Control;
};
struct MarkNode : Node {
  Has<MarkRecord> Record;
};

class SceneryRoad : public testing::Test {
 protected:
  // The settings are written before the autopilot is allowed to press play, so the battle is
  // entered with them. False means that the connection or the vehicle did not come in time.
  bool EnterBattle(bool isDecorated) {
    if (!run.Until(&test::GameRun::IsConnected)) return false;
    GameSettings& settings = GameSettings::Existing();
    settings.DecorationObjects = isDecorated;
    settings.DecorationLevel = isDecorated ? 4 : 0;
    settings.DetailDistance = isDecorated ? 80 : 0;
    settings.DetailParamC = 1;
    SelfDrive::PressesPlay() = true;
    return run.Until([] { return !IEngine::Select<DrivingNode>().empty(); });
  }
  static DrivingNode& Own() { return IEngine::NodesOfType<DrivingNode>()[0]; }
  // The object must exist, since the result of Find is used directly. The test without decoration
  // therefore asks for the objects themselves and not for a count of zero.
  static std::size_t LooksBelow(const char* name) {
    return GameObject::Find(name)->GetComponentsInChildren<Renderer>().size();
  }
  static bool LampShines() { return GameObject::Find("Lamp")->GetComponent<Light>()->Enabled(); }

  test::PracticeMachine machine;
  test::GameRun run{machine};
};

}  // namespace

TEST_F(SceneryRoad, MapHasDecorationAndVehicleShadows) {
  ASSERT_TRUE(EnterBattle(true));
  EXPECT_EQ(LooksBelow("Grass"), 100u);
  EXPECT_TRUE(LampShines());
  EXPECT_EQ(Object::FindObjectOfType<MeshCombiner>()->SubmeshCount, 12);
  EXPECT_EQ(LooksBelow("Rubble"), 4u);
  EXPECT_EQ(LooksBelow("Shadow casters"), 8u + 4);  // walls and heaps, but not the separate stones

  const Ref<ReflectiveWater> sea = *ReflectiveWater::Instance;
  EXPECT_EQ(sea->GetComponent<Renderer>()->SharedMaterial()->GetTexture(WaterShaderIds::Reflection)->Width(), 512);
  // The water keeps level with the camera along Z, with a tolerance of 1, while its own material
  // carries the reflection.
  EXPECT_NEAR(sea->GetTransform()->Position().Z, Camera::Main()->GetTransform()->Position().Z, 1);

  Press(KeyCode::W);
  run.Run(1.5f);
  const Ref<Projector> shadow = Own().Entity->GetComponentOf<ShadowProjectorRecord>().Projector;
  EXPECT_TRUE(shadow->Enabled());
  EXPECT_EQ(shadow->Material->MainTexture(), Object::FindObjectOfType<ShadowAtlas>()->Atlas);
  // Measured after driving for 1.5, so a shadow that stayed at the starting point would be
  // noticed.
  EXPECT_LT(Vector3::Distance(shadow->GetTransform()->Position(), Own().Body->Rigidbody->Position()), 2);
  EXPECT_THAT(shadow->OrthographicSize, testing::AllOf(testing::Gt(2), testing::Lt(5)));
}

TEST_F(SceneryRoad, PlayersMarkStaysUntilTheBattleEnds) {
  ASSERT_TRUE(EnterBattle(false));
  EXPECT_FALSE(GameObject::Find("Grass"));
  EXPECT_FALSE(GameObject::Find("Rubble"));
  EXPECT_FALSE(LampShines());

  Own().Body->Rigidbody->SetPosition({-40, 1, -9});  // in front of a wall
  run.Run(0.5f);
  Tap(KeyCode::G);
  run.Run(0.2f);
  const Ref<GameObject> decal = IEngine::NodesOfType<MarkNode>()[0].Record->DecalObject;
  ASSERT_TRUE(decal);
  EXPECT_NEAR(decal->GetComponent<Renderer>()->Bounds().Min().Z, -1.07f, 0.01f)
      << "the mark is on the picture that hangs on the wall";
  const Ref<Image> icon = Object::FindObjectOfType<MarkMarker>()->Icon->GetComponent<Image>();
  // Up to 5000 rounds sleep for at least 5 seconds in all, but move the game by only 5000 * 0.0001
  // = 0.5. The download gets its time and the battle hardly goes on.
  for (int i = 0; i < 5000 && !icon->Sprite(); ++i) {  // the picture is downloaded, which takes real time
    usleep(1000);
    run.Frame(0.0001f);
  }
  EXPECT_TRUE(icon->Sprite());
  const auto corners = icon->GetRectTransform()->GetWorldCorners();
  EXPECT_NEAR(Vector3::Distance(corners[0], corners[3]), 1, 0.01f) << "a larger icon would hide the battle";

  // Keeps the autopilot from pressing play again once the battle is over. The clock is then moved
  // past the length of the battle, and the marks must be gone when the menu scene is loaded.
  SelfDrive::PressesPlay() = false;
  machine.Now += PracticeRules().Length + 20;
  EXPECT_TRUE(run.Until([] { return SceneManager::GetSceneByName(SceneNames[2]).IsLoaded(); }));
  EXPECT_TRUE(IEngine::Select<MarkNode>().empty());
}

TEST_F(SceneryRoad, PadThrowsAVehicleOverTheWall) {
  ASSERT_TRUE(EnterBattle(false));
  // A reference to the live body, so each condition below reads the current position.
  const Rigidbody& body = *Own().Body->Rigidbody;
  Own().Body->Rigidbody->SetPosition({44, 0.2f, -26});
  Own().Body->Rigidbody->SetRotation(Quaternion::Identity);
  Press(KeyCode::W);
  // Two stages in this order: first higher than the wall by more than 2, then near the ground
  // beyond Z = 12. Starting from Z = -26, a vehicle that only jumped up or drove around would fail
  // one of them.
  EXPECT_TRUE(run.Until([&] { return body.Position().Y > PracticeWalls::Height + 2; }, 240));
  run.Look("launch-pad", 0.02f);
  EXPECT_TRUE(run.Until([&] { return body.Position().Z > 12 && body.Position().Y < 0.1f; }, 240));
  Release(KeyCode::W);
}
