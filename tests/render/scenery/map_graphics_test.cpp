/*
 * Checks what the graphics systems do to a map when its root appears, and how option components
 * change the settings, the shaders and marked objects. The systems run inside the engine of the
 * fixture; a test only prepares settings and objects, adds components and reads the effects.
 */
#include "render/scenery/map_graphics.h"

#include "model/options/graphics_flags.h"
#include "render/scenery/detail_scatter.h"
#include "render/scenery/map_systems.h"
#include "render/scenery/render_markers.h"
#include "render/shadows/shadow_caster_copies.h"

using namespace test;

TEST_F(MapSystems, DetailIsBuiltOnlyAboveTheMinimumDistance) {
  test::ExpectErrors(1);  // for the only build attempt: there is nothing to scatter
  // The first value equals the limit and must not build. The second is just above it.
  for (float distance : {0.1f, 0.11f}) {
    Ref<GameObject> root = GameObject::Create("Map");
    Ref<DetailScatter> scatter = root->Child("Grass")->AddComponent<DetailScatter>();
    Ref<Renderer> authored = scatter->GetGameObject()->AddComponent<MeshRenderer>();
    settings->DetailDistance = distance;
    settings->DetailParamC = 0.4f;
    AddMap(root);
    const bool isBuilt = distance > 0.1f;
    EXPECT_EQ(scatter->Density, isBuilt ? 0.4f : 1);
    // Authored renderers of the scatter lose their shadows only if the detail is built, whereas
    // the map gets its ShadowCasterCopies in both cases.
    EXPECT_EQ(authored->ShadowCastingMode, isBuilt ? ShadowCasting::Off : ShadowCasting::On);
    EXPECT_TRUE(root->GetComponent<ShadowCasterCopies>());
  }
}

TEST_F(MapSystems, OptionsChangeSettingsShadersAndMarkedObjects) {
  settings->QualityLevelIndex = 2;
  IEntity& options = Entity();
  options.AddComponentOf<GraphicsFlags>(
      [](GraphicsFlags& flags) { flags.Custom = flags.Glow = flags.Vignette = true; });
  // Glow and Vignette end up in effects 2 and 5, and Custom in CustomGraphics. The other effects
  // must stay off.
  EXPECT_THAT((std::array{settings->CustomGraphics, settings->CustomEffect1, settings->CustomEffect2,
                          settings->CustomEffect3, settings->CustomEffect4, settings->CustomEffect5}),
              ElementsAre(true, false, true, false, false, true));
  // The nested assignment turns marked renderers off and, from that false, sets MarkerValue to
  // true.
  options.AddComponentOf<MapRenderMarkerSettings>(
      [](auto& markers) { markers.MarkerValue = !(markers.MarkedRenderersOn = false); });
  EXPECT_EQ(*Shader::GlobalMaximumLod, 300);

  Ref<GameObject> root = GameObject::Create("Map");
  Ref<RenderMarkerSettings> marked = root->AddComponent<RenderMarkerSettings>();
  Ref<Behaviour> lamp = root->AddComponent<RenderMarker>()->Target = root->AddComponent<Light>();
  // The map comes after the options, so its markers must receive values that were set earlier: the
  // light goes off and the value becomes 1.
  AddMap(root);
  EXPECT_FALSE(lamp->Enabled());
  EXPECT_EQ(marked->Value, 1);
}
