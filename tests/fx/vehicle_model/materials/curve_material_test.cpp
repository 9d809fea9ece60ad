/*
 * The effect lends its shader to the materials of several renderers, drives two values along a
 * curve for a second, then puts the old shaders back and disables itself.
 */
#include "fx/vehicle_model/materials/curve_material.h"

#include "fx/vehicle_model/transition_world.h"
#include "platform/graphics/skinned_mesh_renderer.h"

using namespace test;
using CurveMaterialTest = TransitionTest;

TEST_F(CurveMaterialTest, ObjectsGetTheirShadersBackAfterTheEffect) {
  Ref<Renderer> hull = NewRenderer("Hull", 3), turret = NewRenderer("Turret", 2);
  // One material differs from the rest, so a single remembered shader would not be enough.
  turret->Materials()[1]->SetShader(NewShader("Glass"));
  Ref<CurveMaterialEffect> effect = GameObject::Create("Effect", [&](GameObject& object) {
                                      Ref<CurveMaterialEffect> made = object.AddComponent<CurveMaterialEffect>();
                                      made->Textures = {noise};
                                      made->EffectShader = NewShader("Dissolve");
                                      made->Renderers = {hull, turret};
                                      made->Curve = straight;
                                    })->GetComponent<CurveMaterialEffect>();
  world.Frame(0);
  Ref<Material> last = turret->Materials()[1];
  EXPECT_EQ(effect->Materials.size(), 5u);
  EXPECT_EQ(last->Shader(), effect->EffectShader);
  EXPECT_EQ(last->GetTextureScale(CurveMaterialBase::TextureId), Vector2(2, 2));
  Run(0.5f);
  // The first value follows the curve directly. The second is 0.3 s late: at 0.5 s it has reached
  // 0.2 of its 70.
  EXPECT_NEAR(Values(*last).first, 1.01f * 0.5f, 1e-5f);
  EXPECT_NEAR(Values(*last).second, 70 * 0.2f, 1e-4f) << "it lags by 0.3";
  Run(0.5f);
  EXPECT_EQ(last->Shader(), NewShader("Glass"));
  EXPECT_FALSE(effect->Enabled());

  effect->Play();
  Run(0.1f);
  // The materials wear the effect shader at this moment. If it were remembered as the original,
  // Glass would never come back.
  effect->Play();  // a second play during the effect
  Run(1.1f);
  EXPECT_EQ(last->Shader(), NewShader("Glass"));
}
