/*
 * Checks a distance fade through a running world with a camera, then by calling its evaluation
 * directly. Both expect full alpha up to the start, a linear drop over the range, and a disabled
 * renderer at zero.
 */
#include "extras/fx/hits/distance_look.h"

#include "battle/camera/camera_component.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/object_modes.h"
#include "model/vehicle/model_objects.h"

using namespace test;
using DistanceLookTest = ObjectModesTest;

TEST_F(DistanceLookTest, ObjectFadesWithTheDistance) {
  world.Engine().CreateEntity("Camera").AddComponentOf<CameraComponent>([](auto& view) { view.Camera = MainCamera(); });
  Ref<Renderer> look = NewRenderer("Mast");
  IEntity& mast = world.Engine().CreateEntity("Mast");
  mast.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = look->GetGameObject(); });
  mast.AddComponentOf<RendererHolder>([&](auto& holder) { holder.Renderer = look; });
  mast.AddComponent(Make<DistanceFade>("Fade", [](DistanceFade& fade) {
    fade.Start = 10;
    fade.Range = 5;
  }));
  // At 12.5 half of the range from 10 to 15 is used up, which leaves 0.5.
  for (auto [distance, alpha] : {std::pair(9.0f, 1.0f), {12.5f, 0.5f}, {20.0f, 0.0f}}) {
    look->GetTransform()->SetPosition({0, 0, distance});
    world.Frame();
    EXPECT_NEAR(VehiclePaintUtil::GetEffectFloat(look), alpha, 1e-5f);
    EXPECT_EQ(look->Enabled, alpha > 0);
  }
}

TEST_F(DistanceLookTest, RendererIsDisabledWhereNothingIsVisible) {
  RendererHolder holder;
  holder.Renderer = GameObject::Create("Model")->AddComponent<MeshRenderer>();
  Ref<DistanceFade> fade = GameObject::Create("Fade")->AddComponent<DistanceFade>();
  fade->Start = 10;
  fade->Range = 5;
  // The last step returns from 99 to 1, so a renderer that was switched off must come on again.
  for (auto [distance, alpha] : {std::pair(10.0f, 1.0f), {12.5f, 0.5f}, {15.0f, 0.0f}, {99.0f, 0.0f}, {1.0f, 1.0f}}) {
    // The model stays at the origin, so Y is the distance.
    EXPECT_NEAR(fade->Evaluate({0, distance, 0}, holder, {}), alpha, 1e-5f);
    EXPECT_EQ(holder.Renderer->Enabled, alpha > 0);
  }
}
