/*
 * Checks which shader and pass the edge filters use for their methods and modes, and what happens
 * if a shader is not supported.
 */
#include "extras/render/postfx/standalone/edge_filters.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using EdgeFiltersTest = FxScene;

TEST_F(EdgeFiltersTest, EachMethodNeedsOnlyItsOwnShader) {
  Ref<MultiAaFx> filter = view->AddComponent<MultiAaFx>();
  filter->SharpVariant = filter->ShowNormals = true;
  FxShader("AaPlain")->IsSupported = false;
  // The position in the list is the method. Method 3 needs the unsupported AaPlain and method 7
  // has no filter, so both just copy the picture.
  for (int method = 0; const char* story : {"AaFast screen", "AaTuned screen", "AaAnisotropic screen", "copy screen",
                                            "AaFromNormals:1 screen", "AaSupersampling screen",
                                            "AaDirectional:0 1920x1080, AaDirectional:2 screen", "copy screen"}) {
    filter->Method = method++;
    Frame();
    EXPECT_EQ(Story(), story);
  }
  // Method 7 is still chosen, yet without this shader the whole filter is turned off.
  FxShader("AaSupersampling")->IsSupported = false;
  Frame();
  EXPECT_FALSE(filter->Enabled());
}

TEST_F(EdgeFiltersTest, AnOutlineRequestsTheTexturesOfItsMode) {
  Ref<EdgeOutlineFx> outline = view->AddComponent<EdgeOutlineFx>();
  Frame();
  outline->Mode = 0;
  outline->NormalsSensitivity = 3;
  Frame();
  EXPECT_EQ(Story(), "Outline:0 screen");
  // The value 3 has two flag bits set. The first frame ran in the default mode, so its request
  // counts too.
  EXPECT_EQ(camera->DepthTextures(), 3);
  EXPECT_THAT(LastDraw().Values.GetVector("_Sensitivity"), IsAbout(1, 3, 1, 3));
}
