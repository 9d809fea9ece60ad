/*
 * Checks that a destroyed vehicle is replaced by pieces that take over its materials and speed and
 * then fade. The burst clones its template when it is added to the vehicle and keeps the clone
 * hidden. The destroyed state hides the hull and shows the pieces; removing that state brings the
 * hull back, while the pieces finish fading on their own. Two rounds with the same clone show that
 * its state is reset.
 */
#include "fx/vehicle_model/debris.h"

#include "battle/camera/modes/camera_modes.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/effect_world.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/options/game_settings.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::BattleVehicle;
using test::EffectWorld;

static const std::string DebrisShader =
    Shader::Define({.Name = "DebrisTest", .Properties = {{"_EffectFloat", PropertyKind::Float, 1}}});

TEST(DebrisBurst, PiecesLookLikeTheVehicleAndFade) {
  EffectWorld world;
  *GameSettings::Instance = std::make_shared<GameSettings>();
  (*GameSettings::Instance)->QualityLevelIndex = 2;
  world.LevelGround();
  BattleVehicle tank = world.Add({.Position = {0, 0, 5}});
  Ref<MeshRenderer> hull = GameObject::Create("Hull")->AddComponent<MeshRenderer>();
  std::vector<Ref<Material>> materials{New<Material>(Shader::Find(DebrisShader)),
                                       New<Material>(Shader::Find(DebrisShader))};
  materials[0]->SetName("Steel");
  // The piece named Rubber has to find this material despite the suffix. Number marks it, so the
  // test can tell which material a piece received.
  materials[1]->SetName("Rubber (own)");
  materials[1]->SetInt("Number", 2);
  hull->SetSharedMaterials(materials);
  Ref<GameObject> parts = GameObject::Prefab("Parts", [&](GameObject& object) {
    for (const char* name : {"Rubber", "Glass"}) {
      object.Child(name, [&](GameObject& part) {
        part.AddComponent<Rigidbody>()->UseGravity = false;
        Ref<Material> material = New<Material>(Shader::Find(DebrisShader));
        material->SetName(name);
        part.AddComponent<MeshRenderer>()->SetSharedMaterial(material);
      });
    }
  });
  Ref<DebrisBurst> debris = tank.Body().GetGameObject()->AddComponent<DebrisBurst>();
  // The template is set before the entity gets the component, because the clone is expected
  // directly afterwards.
  debris->Template = parts;
  tank.Vehicle->RemoveComponentIfPresent<DebrisBurst>();  // removes the component of the prefab
  tank.Vehicle->AddComponent(debris);
  ASSERT_TRUE(debris->Clone);
  EXPECT_FALSE(debris->Clone->ActiveSelf());
  tank.Vehicle->RemoveComponentIfPresent<HullRendererComponent>();
  tank.Vehicle->AddComponentOf<HullRendererComponent>([&](auto& component) { component.Renderer = hull; });
  world.AddBehaviour<DebrisShaderComponent>(*tank.Vehicle);
  world.AddBehaviour<DebrisPushComponent>(*tank.Vehicle).PushSign = -1;

  for (int i = 0; i < 2; ++i) {  // the pieces are reused
    // The speed is set before the vehicle is destroyed, since the pieces take it over at that
    // moment.
    tank.Body().SetVelocity({0, 0, 3});
    tank.Vehicle->AddComponentOf<DestroyedComponent>();
    EXPECT_FALSE(hull->Enabled);
    auto bodies = debris->Clone->GetComponentsInChildren<Rigidbody>();
    ASSERT_EQ(bodies.size(), 2u);
    EXPECT_EQ(bodies[0]->MaxDepenetrationVelocity, 1);
    EXPECT_EQ(bodies[0]->Velocity(), tank.Body().Velocity());
    auto looks = debris->Clone->GetComponentsInChildren<Renderer>();
    // Pieces come in the order of the template, Rubber before Glass. Glass has no counterpart and
    // gets Steel, where Number was not set and reads 0.
    EXPECT_EQ(looks[0]->SharedMaterial()->GetInt("Number"), 2);
    EXPECT_EQ(looks[1]->SharedMaterial()->GetInt("Number"), 0);  // unknown materials get the first one
    // The pieces are still fully visible at 3 s, half faded at 5 s and hidden by 6.1 s. In the
    // second round the value must be back at 1, although the first one ended faded.
    world.Run(3);
    EXPECT_EQ(VehiclePaintUtil::GetEffectFloat(looks[0]), 1);
    world.Run(2);
    EXPECT_NEAR(VehiclePaintUtil::GetEffectFloat(looks[0]), 0.5f, 0.02f);
    // The vehicle returns in the middle of the fade, so the pieces must not hang on it any longer.
    tank.Vehicle->RemoveComponentOf<DestroyedComponent>();
    EXPECT_TRUE(hull->Enabled);
    EXPECT_TRUE(debris->Clone->ActiveInHierarchy()) << "the pieces go on fading where they lie";
    EXPECT_FALSE(debris->Clone->GetTransform()->Parent());
    world.Run(1.1f);
    EXPECT_FALSE(debris->Clone->ActiveSelf());
  }
}
