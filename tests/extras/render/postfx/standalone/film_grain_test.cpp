/*
 * Uses scripted random numbers to check where two film effects place their grain and scratches,
 * and which shaders they fall back to.
 */
#include "extras/render/postfx/standalone/film_grain.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using FilmGrainTest = FxScene;

TEST_F(FilmGrainTest, TilesShowRandomTexels) {
  Ref<GrainTileFx> grain = view->AddComponent<GrainTileFx>();
  Frame();
  EXPECT_EQ(std::pair(Story(), Warnings()), std::pair(std::string("copy screen"), 1));
  grain->NoiseTexture = Picture(8, 8);
  Random::Script({0.3, 0.9});
  Frame();
  const auto vertices = Draw("GrainTiles").Shape.Vertices;
  // Tiles are 64 pixels wide: 1920 / 64 = 30, and 1080 / 64 = 16.875 is rounded up to 17. Each
  // tile has four corners.
  EXPECT_EQ(vertices.size(), 30u * 17 * 4);
  // 0.3 and 0.9 of 8 texels choose texel (2, 7). This corner is its far one, at 3 / 8 and 8 / 8.
  EXPECT_EQ(vertices[2].Uv, Vector2(0.375f, 1));
  EXPECT_EQ(vertices[2].Position, Vector3(64 / 1920.0f, 64 / 1080.0f, 0.1f));
  // The other values follow from 0.2: 1 / (1 - 0.2) = 1.25 and -1 / 0.2 = -5.
  EXPECT_THAT(LastDraw().Values.GetVector("_MidGrey"), IsAbout(0.2f, 1.25f, -5));

  grain->Softness = 1;
  Frame();
  EXPECT_EQ(Story(), "GrainTiles:2 19x10, GrainTiles:1 screen");
  grain->ComputeGrain = grain->Monochrome = true;
  Frame();
  EXPECT_EQ(Passes("GrainTilesCompute"), (Ints{3, 4}));
}

TEST_F(FilmGrainTest, ScratchesStayForTheirTime) {
  Ref<GrainScratchFx> film = view->AddComponent<GrainScratchFx>();
  film->GrainTexture = film->ScratchTexture = Picture(120, 120);
  film->Monochrome = false;
  film->ScratchJitter = 0;
  film->YuvShader->IsSupported = false;
  Random::Script({0.25, 0.1, 0.2, 0.3, 0.4});  // the scratches last 0.05 s
  Frame();
  EXPECT_EQ(Story(), "OldFilmRgb screen");
  EXPECT_THAT(LastDraw().Values.GetVector("_GrainPlacing"), IsAbout(0.3f, 0.4f, 8, 4.5f));
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_ScratchPlacing"), IsAbout(0.1f, 0.2f, 16, 9));
  // The old scratches have run out, so new numbers are drawn: first the duration, then the place.
  Random::Script({0.25, 0.7, 0.8});
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_ScratchPlacing"), IsAbout(0.7f, 0.8f, 16, 9));
}
