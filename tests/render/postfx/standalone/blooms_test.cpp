/*
 * Checks the bloom effects by adding one to the view, drawing frames and comparing the logged
 * draws with the expected passes, sizes and shader values. Passes, Story and Draw tell of the
 * latest frame, so a test changes settings between frames and keeps in a variable what it still
 * needs from an earlier one. Draw counts from 0 within the draws of one shader.
 */
#include "extras/render/postfx/standalone/highlight_mask.h"
#include "render/materials/paint_shader.h"
#include "render/postfx/fx_scene.h"

using namespace test;
using Blooms = FxScene;

TEST_F(Blooms, HighQualityBloomAddsUpItsIterations) {
  Ref<QualityBloomFx> bloom = view->AddComponent<QualityBloomFx>();
  bloom->BlendPass = 0;
  Frame();
  EXPECT_EQ(Passes("BloomBlend"), (Ints{2, 2, 6, 10, 6, 1}));
  EXPECT_EQ(LastDraw().Source->Width(), 960);
  EXPECT_THAT(Draw("BrightPass").Values.GetVector("_Threshold"), IsAbout(0.5f, 0.5f, 0.5f, 0.5f));
  EXPECT_THAT(Draw("BlurAndFlares", 2).Values.GetVector(BlurOffsetsId) * 512, IsAbout(0, 3.125f));

  Lacks(RenderTextureFormat::ARGBHalf);
  bloom->HdrMode = 1;
  // Zero iterations still leave one pair of blur draws in the story below.
  bloom->Quality = bloom->BloomBlurIterations = 0;
  Frame();
  EXPECT_EQ(Story(),
            "copy 960x540, BloomBlend:6 480x270, BrightPass:1 480x270, BlurAndFlares:4 480x270, BlurAndFlares:4 "
            "480x270, BloomBlend:0 screen");
}

TEST_F(Blooms, FlaresAreGhostsOrStreaksOrBoth) {
  Ref<QualityBloomFx> bloom = view->AddComponent<QualityBloomFx>();
  bloom->Quality = 0;
  bloom->BloomBlurIterations = bloom->StreakBlurIterations = 1;
  bloom->FlareIntensity = 2;
  bloom->FlareMask = Picture(2, 2);
  const Ints streaks{4, 4, 2, 3, 1, 1, 1, 4, 4};
  // Each row holds the passes of BlurAndFlares, those of BloomBlend and the number of ghost draws:
  // ghosts alone, streaks alone, then both.
  const std::tuple<Ints, Ints, std::size_t> byMode[] = {
      {{4, 4}, {6, 7, 1}, 1}, {streaks, {6, 9, 1}, 0}, {streaks, {6, 3, 9, 1}, 1}};
  for (int mode = 0; mode < 3; ++mode) {
    bloom->FlareMode = mode;
    Frame();
    EXPECT_EQ(std::tuple(Passes("BlurAndFlares"), Passes("BloomBlend"), Draws("GhostFlares").size()), byMode[mode]);
  }
  EXPECT_THAT(Draw("GhostFlares").Values.GetVector("_ColorD"), IsAbout(1.6f, 0.8f, 0, 1.5f));
  EXPECT_THAT(Draw("BlurAndFlares", 6).Values.GetVector("_Tint"), IsAbout(0.6f, 0.6f, 1.2f, 1.125f));
  // The log is still that of mode 2. Index 6 in the list of streaks is the last of the three draws
  // with pass 1.
  EXPECT_EQ(Draw("BlurAndFlares", 6).Values.GetFloat("_StretchWidth"), 10);
}

TEST_F(Blooms, FlaresNeverUseDiscardedTextures) {
  Ref<FlareBloomFx> bloom = view->AddComponent<FlareBloomFx>();
  bloom->LensFlares = true;
  for (int mode = 0; mode < 3; ++mode) {
    bloom->FlareMode = mode;
    Frame();
    EXPECT_EQ(Passes("Streaks"), mode == 0 ? Ints() : (Ints{2, 3, 1, 1, 1}));
    EXPECT_EQ(Draws("FlareVignette").size(), mode == 1 ? 0u : 1u);
    // Replays the log in order: a discard adds its target, and any other write to that target
    // takes it out again. Reading a texture in between fails the test. Blending counts as reading,
    // since it mixes with what the target already holds.
    OrderedSet<Ref<Texture>> discarded;
    for (const DrawRecord& record : DrawLog::Records()) {
      if (record.Targets.empty()) continue;
      const bool blends = ShaderOf(record) == "GhostFlares" || ShaderOf(record) == "Add";
      EXPECT_FALSE(discarded.Contains(record.Source) || (blends && discarded.Contains(record.Targets[0])))
          << mode << ShaderOf(record);
      record.Kind == DrawKind::Discard ? discarded.Add(record.Targets[0]) : discarded.Remove(record.Targets[0]);
    }
    // The loop passes over records without a target, so the source of the last draw is checked
    // here.
    EXPECT_FALSE(discarded.Contains(LastDraw().Source));
  }
}

TEST_F(Blooms, QuickBloomWidensByAPixelInEachIteration) {
  Ref<QuickBloomFx> bloom = view->AddComponent<QuickBloomFx>();
  bloom->BlurIterations = 2;
  bloom->BlurType = 1;
  Frame();
  EXPECT_EQ(Passes("QuickBloom"), (Ints{1, 4, 5, 4, 5, 0}));
  EXPECT_THAT(LastDraw().Values.GetVector("_Settings"), IsAbout(1.5f, 0, 0.25f, 0.75f));
}

TEST_F(Blooms, GlowOfSixSizesWorksOnTinyPictures) {
  view->AddComponent<MipGlowEffect>();
  Frame();
  // One draw at each end and five for each of the six sizes. Index 1 + 2 * 5 + 3 is therefore the
  // fourth draw of the third size.
  EXPECT_EQ(Draws().size(), 2u + 6 * 5);
  EXPECT_EQ(Draw("MipGlow", 1 + 2 * 5 + 3).Values.GetFloat("_Spread"), 2.25f);
  // Reads the level itself, not its blurred version.
  EXPECT_EQ(Draw("MipGlow", 1 + 5).Source, Draw("MipGlow", 1).Targets[0]);
  // Six halvings, rounded down: 1920 gives 30 and 1080 gives 16.
  EXPECT_EQ(FxSize::Of(LastDraw().Values.GetTexture("_Glow5")), (FxSize{30, 16}));
  EXPECT_NEAR(LastDraw().Values.GetFloat("_GlowIntensity"), 0.05127f, 1e-5f);
  ScreenData().Height = 20;
  Frame();
  // A height of 20 shrinks to 10, 5, 2 and 1, and is then held at 1 instead of reaching 0.
  EXPECT_EQ(FxSize::Of(LastDraw().Values.GetTexture("_Glow5")), (FxSize{30, 1}));
}

TEST_F(Blooms, HighlightedPartsGlowUnlessTheyHaveFadedOut) {
  std::vector<Ref<Material>> materials{New<Material>(FxShader("Copy"))};
  for (int i = 0; i < 3; ++i) materials.push_back(New<Material>(Shader::Find("VehiclePaint")));
  materials[2]->SetFloat(PaintShaderIds::PaintIntValue, 1);
  materials[3]->SetFloat(PaintShaderIds::FadeProgress, 0.1f);
  Ref<Renderer> hull = GameObject::Create("Hull")->AddComponent<MeshRenderer>();
  hull->SetMaterials(materials);
  Ref<HighlightMaskPass> pass = view->AddComponent<HighlightMaskPass>();
  // The empty entry comes first, so the pass must step over it to reach the hull.
  pass->Targets = {nullptr, hull};
  Frame();
  Ints parts;
  for (const DrawRecord& record : Draws("HighlightMask")) parts.push_back(record.SubMesh);
  // Part 1 is left out: it has the paint shader with neither value set. Part 0 has another shader
  // and is drawn.
  EXPECT_EQ(parts, (Ints{0, 2, 3}));
  ASSERT_EQ(Draws("HighlightGlow").size(), 1u);
  EXPECT_EQ(Draw("HighlightGlow").Values.GetTexture("_Mask"), Draw("HighlightMask").Targets[0]);

  // Taken before the pass is disabled, as the next frame logs no draws. Both references then test
  // false because disabling destroys the materials.
  const Ref<Material> mask = Draw("HighlightMask").Material, glow = Draw("HighlightGlow").Material;
  pass->SetEnabled(false);
  Frame();
  EXPECT_EQ(Story(), "");
  EXPECT_FALSE(mask || glow);
}
