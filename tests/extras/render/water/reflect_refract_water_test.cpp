/*
 * Draws water that needs hidden cameras for its reflection and refraction, and checks which views
 * and keywords each mode uses. A watcher on the water object shows the global settings during each
 * view. The last test checks the numbers for the waves without drawing.
 */
#include "extras/render/water/reflect_refract_water.h"

#include "platform/machine/quality.h"
#include "render/water/water_scene.h"

using namespace test;
using ReflectRefractWaterTest = WaterScene;

namespace {

/// Records global settings when a camera is about to draw the object.
struct RenderWatch : Behaviour, CameraListener {
  void OnWillRenderObject() override { Seen.emplace_back(*Graphics::InvertCulling, *QualitySettings::PixelLightCount); }
  std::vector<std::pair<bool, int>> Seen;
};

}  // namespace

TEST_F(ReflectRefractWaterTest, UsesOnlyModesThatTheShaderSupports) {
  Ref<ReflectRefractWater> water =
      Add<ReflectRefractWater>([](GameObject& object) { object.AddComponent<RenderWatch>(); });
  Frame();
  // The reflection inverts culling because a mirrored view reverses the triangles, and both hidden
  // views do without pixel lights. The last entry is the normal view, where both settings must be
  // restored.
  EXPECT_THAT(surface->GetComponent<RenderWatch>()->Seen,
              testing::ElementsAre(std::pair(true, 0), std::pair(false, 0), std::pair(false, 4)));
  EXPECT_TRUE(Shader::IsKeywordEnabled("WATER_REFRACTIVE"));
  const Camera& below = *At(HiddenViews(), 1).Camera;
  // A depth of -1 is the near plane. It is tilted to lie at the height 1.07, so that the
  // refraction shows what is below it.
  EXPECT_NEAR(DepthOf(below, {2, 1.07f, 9}), -1, 1e-4f);
  EXPECT_GT(DepthOf(below, {2, 0, 9}), -1);

  water->TextureSize = 512;
  material->SetOverrideTag(WaterShaderIds::ModeTag, "Reflective");
  Frame();
  ASSERT_EQ(HiddenViews().size(), 1u);
  EXPECT_EQ(HiddenViews()[0].Targets[0]->Width(), 512);
  material->SetOverrideTag(WaterShaderIds::ModeTag, "Other");
  Frame();
  EXPECT_TRUE(HiddenViews().empty());
  EXPECT_TRUE(Shader::IsKeywordEnabled("WATER_SIMPLE") && !Shader::IsKeywordEnabled("WATER_REFLECTIVE"));
}

TEST_F(ReflectRefractWaterTest, WavesMoveWithTheTime) {
  material->SetVector(WaterShaderIds::WaveSpeed, {1, 0.7f, 1, -1});
  material->SetFloat(WaterShaderIds::WaveScale, 0.5f);
  Clocks().Level = 40;
  Add<ReflectRefractWater>()->Update();
  // An offset is speed * scale * 40 / 20, less the nearest whole number. The second is 0.7 * 0.5 *
  // 2 = 0.7, which becomes -0.3.
  EXPECT_THAT(material->GetVector(WaterShaderIds::WaveOffset), IsAbout(0, -0.3f, 0.4f, -0.45f));
  // The last two scales are 0.4 and 0.45 times the wave scale.
  EXPECT_THAT(material->GetVector(WaterShaderIds::WaveScales), IsAbout(0.5f, 0.5f, 0.2f, 0.225f));
}
