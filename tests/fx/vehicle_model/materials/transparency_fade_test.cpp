/*
 * A vehicle vanishes as its progress approaches the range, and returns with time once the progress
 * is removed. While this lasts, the materials are in the transparent render queue and a component
 * on the hull holds how much can still be seen. The tests check that queue, visibility and
 * material value are all restored, also when the fade turns round, when its components go in
 * different orders and when the vehicle is destroyed on the way.
 */
#include "fx/vehicle_model/materials/transparency_fade.h"

#include "battle/vehicle/vehicle_state.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/object_modes.h"
#include "render/materials/paint_shader.h"

using namespace test;
using TransparencyFadeTest = ObjectModesTest;

TEST_F(TransparencyFadeTest, ReappearingObjectHasItsOldRenderQueues) {
  IEntity& hull = AddPart("Hull");
  IEntity& turret = AddPart("Turret", &hull);
  MaterialOf(turret).SetRenderQueue(2100);
  VehiclePaintUtil::SetEffectFloat(Ref<Material>(&MaterialOf(hull)), 0.8f);
  auto effect = [&] { return MaterialOf(turret).GetFloat(PaintShaderIds::EffectFloat); };
  auto isShown = [&] { return turret.GetComponentOf<PartRendererComponent>().Renderer->Enabled; };
  hull.AddComponentOf<FadeRenderQueue>();
  hull.AddComponentOf<FadeRange>([](auto& range) { range.Full = 4; });
  hull.AddComponentOf<FadeInSpeed>();
  auto& progress = hull.AddComponentOf<FadeOutProgress>();
  EXPECT_EQ(MaterialOf(turret).RenderQueue(), 3000);
  progress.Amount = 2;
  world.Frame();
  // Half of the range is used up, so half of the starting 0.8 is left.
  EXPECT_FLOAT_EQ(effect(), 0.4f);
  EXPECT_FLOAT_EQ(hull.GetComponentOf<VanishingComponent>().Seen, 0.4f);
  progress.Amount = 4;
  world.Frame();
  // At the full range the renderer is switched off and the material value stays at 0.4, where the
  // return begins.
  EXPECT_FALSE(isShown());

  hull.RemoveComponentOf<FadeOutProgress>();
  Run(0.25f);
  EXPECT_TRUE(isShown());
  EXPECT_NEAR(effect(), 0.9f, 0.05f) << "2 per second, from the 0.4 that was written last";
  Run(0.3f);
  // The return ends at 1, not at the 0.8 from before the fade, and gives the turret its own queue
  // back.
  EXPECT_EQ(effect(), 1);
  EXPECT_EQ(MaterialOf(turret).RenderQueue(), 2100);
  EXPECT_FALSE(hull.HasComponentOf<VanishingComponent>());

  hull.AddComponentOf<FadeOutProgress>().Amount = 2;
  world.Frame();
  hull.RemoveComponentOf<FadeOutProgress>();
  world.Frame();
  // Only one frame of the return has run, so the fade out must take over from a half-finished
  // return.
  hull.AddComponentOf<FadeOutProgress>().Amount = 4;
  Run(0.6f);
  EXPECT_FALSE(isShown()) << "it turned round on its way back";
  EXPECT_EQ(MaterialOf(turret).RenderQueue(), 3000);

  auto& look = *hull.GetComponentOf<PartRendererComponent>().Renderer;
  // No frame runs before the check, so adding this component shows the parts at once.
  hull.AddComponentOf<DestroyedComponent>();
  EXPECT_TRUE(isShown() && look.Enabled) << "a wreck is seen";
  // A finished wreck must leave the renderer alone, or the whole hull would reappear among its
  // pieces.
  look.Enabled = false;  // as if it had broken into pieces
  hull.RemoveComponentOf<FadeOutProgress>();
  Run(0.6f);
  EXPECT_FALSE(look.Enabled);
}

TEST_F(TransparencyFadeTest, VehicleReappearsWhenTheFadeIsRemovedInAnyOrder) {
  IEntity& hull = AddPart("Hull");
  MaterialOf(hull).SetRenderQueue(2100);
  const Renderer& look = *hull.GetComponentOf<PartRendererComponent>().Renderer;
  const auto effect = [&] { return MaterialOf(hull).GetFloat(PaintShaderIds::EffectFloat); };
  // Rotated by one after each pass, so every component is the first to be removed once. That makes
  // four of the possible orders.
  std::array parts{&ClassOf<FadeOutProgress>(), &ClassOf<FadeInSpeed>(), &ClassOf<FadeRange>(),
                   &ClassOf<FadeRenderQueue>()};
  const auto vanishAndReturn = [&] {
    hull.AddComponentOf<FadeRenderQueue>();
    hull.AddComponentOf<FadeRange>();
    hull.AddComponentOf<FadeInSpeed>();
    FadeOutProgress& progress = hull.AddComponentOf<FadeOutProgress>();
    // Two frames: half faded, then at the full default range, where the renderer goes off.
    for (float amount : {0.5f, 1.0f}) progress.Amount = amount, world.Frame();
    EXPECT_FALSE(look.Enabled);
    for (const ClassInfo* part : parts) hull.RemoveComponent(*part);
  };
  for (std::size_t i = 0; i < parts.size(); ++i) {
    SCOPED_TRACE(parts[0]->Name);
    vanishAndReturn();
    Run(0.6f);
    EXPECT_TRUE(look.Enabled);
    EXPECT_EQ(effect(), 1);
    EXPECT_EQ(MaterialOf(hull).RenderQueue(), 2100);
    EXPECT_FALSE(hull.HasComponentOf<VanishingComponent>());
    std::ranges::rotate(parts, parts.begin() + 1);
  }
  // Four rotations have restored the first order. The vehicle is destroyed 0.1 s into its return,
  // and the value has to jump to 1 without another frame.
  vanishAndReturn();
  Run(0.1f);
  hull.AddComponentOf<DestroyedComponent>();
  EXPECT_EQ(effect(), 1) << "the wreck is not transparent";
}

TEST_F(TransparencyFadeTest, DriverSeesTheOwnVehicleHalfTransparent) {
  IEntity& hull = AddPart("Hull");
  VehiclePaintUtil::SetEffectFloat(Ref<Material>(&MaterialOf(hull)), 1);
  hull.AddComponentOf<DriveInputComponent>();
  hull.AddComponentOf<FadeRenderQueue>();
  hull.AddComponentOf<FadeRange>();
  // This amount hides another vehicle completely, as the test above shows. For the driver the fade
  // stops at one half and the renderer stays on.
  hull.AddComponentOf<FadeOutProgress>().Amount = 1;
  world.Frame();
  EXPECT_TRUE(hull.GetComponentOf<PartRendererComponent>().Renderer->Enabled);
  EXPECT_EQ(MaterialOf(hull).GetFloat(PaintShaderIds::EffectFloat), 0.5f);
}
