/*
 * Checks that an entity with AppearanceModeOn restyles the materials of tracked objects, and a
 * separate transparent material, around its muzzle, and that this is undone once the last such
 * entity leaves the mode. Two weapons act on the same wall, smoke and camera hook, so the first
 * one leaving must change nothing while the second is still on.
 */
#include "extras/fx/vehicle_model/materials/appearance_mode.h"

#include "battle/vehicle/turret/muzzle_points.h"
#include "fx/vehicle_model/object_modes.h"
#include "render/camera/appearance_camera_hook.h"

using namespace test;
using AppearanceModeTest = ObjectModesTest;

TEST_F(AppearanceModeTest, HiddenObjectsAppearAroundASearchingMuzzle) {
  Ref<AppearanceCameraHook> camera = MainCamera()->GetGameObject()->AddComponent<AppearanceCameraHook>();
  Ref<Shader> normal = NewShader("Normal"), special = NewShader("Special");
  Ref<Renderer> wall = NewRenderer("Wall", 2);
  wall->Materials()[0]->SetShader(normal);
  Ref<Material> first = wall->Materials()[0], other = wall->Materials()[1], smoke = NewMaterial();
  world.Engine().CreateEntity("Wall").AddComponentOf<TrackedObjectsComponent>([&](auto& map) { map.Objects = {wall}; });
  world.Engine().CreateEntity("Smoke").AddComponent(
      Make<TransparentAppearanceMaterial>("Smoke", [&](auto& look) { look.Material = smoke; }));

  auto addWeapon = [&]() -> IEntity& {
    IEntity& weapon = world.Engine().CreateEntity("Weapon");
    weapon.AddComponent(Make<AppearanceModeSettings>("Settings", [&](auto& settings) {
      settings.StartValue = 2;
      settings.ValueScale = 1.5f;
      settings.NormalShaderA = normal;
      settings.SpecialShaderA = special;
    }));
    weapon.AddComponent(Make<MuzzlePoints>("Muzzles", [](auto& muzzles) {
      muzzles.Points = {muzzles.GetTransform()};
      muzzles.GetTransform()->SetPosition({1, 2, 3});
    }));
    weapon.AddComponentOf<AppearanceParameter>();
    // The radius grows from StartValue to the scaled range, 20 * 1.5 = 30. Progress 5 of 20 is a
    // quarter of the way, so it is 2 + 28 * 0.25 = 9.
    weapon.AddComponentOf<AppearanceProgress>([](auto& progress) { progress.Range = 20, progress.Progress = 5; });
    return weapon;
  };
  IEntity &weapon = addWeapon(), &second = addWeapon();
  weapon.AddComponentOf<AppearanceModeOn>();
  EXPECT_EQ(first->Shader(), special);
  EXPECT_EQ(first->RenderQueue(), 3500);
  EXPECT_EQ(first->GetColor("_RevealCentre"), Color(1, 2, 3, 0));
  EXPECT_EQ(first->GetFloat("_RevealRange"), 30);
  EXPECT_EQ(first->GetFloat("_RevealRadius"), 2 + 28 * 0.25f);
  EXPECT_EQ(other->GetFloat("_RevealRange"), 0) << "neither of the two shaders";
  EXPECT_EQ(smoke->GetFloat("_RevealRange"), 30);
  EXPECT_EQ(camera->Weight, 0);

  // The second weapon has to enter the mode before the first leaves it. Otherwise no weapon would
  // be searching for a moment and the wall would get its normal shader back.
  second.AddComponentOf<AppearanceModeOn>();
  weapon.RemoveComponentOf<AppearanceModeOn>();
  EXPECT_EQ(first->Shader(), special) << "the other one still looks for them";
  EXPECT_EQ(camera->Weight, 0);
  second.RemoveComponentOf<AppearanceModeOn>();
  EXPECT_EQ(first->Shader(), normal);
  EXPECT_EQ(first->RenderQueue(), 2000);
  EXPECT_EQ(smoke->RenderQueue(), 3100);
  EXPECT_EQ(camera->Weight, 1);
}
