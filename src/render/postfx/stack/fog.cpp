/*
 * Draws fog over the camera's picture through a command buffer. Populate copies the render
 * settings into the fog material, saves the camera target in a temporary texture and draws that
 * copy back through the material, because a pass should not read the target it is writing.
 */
#include "render/postfx/stack/fog.h"

#include "platform/graphics/render_settings.h"

namespace game {
namespace {

const bool hasShader = DefineFxShaders({{"Fog", 2}});

namespace Ids {
const PropertyId Color = "_FogColor", Density = "_Density", Start = "_Start", End = "_End", Copy = "_Copy";
}

}  // namespace

bool FogFx::Active() const { return PostFxEffect::Active() && Context().IsGBufferAvailable() && *RenderSettings::Fog; }

void FogFx::Populate(CommandBuffer& buffer) {
  static constexpr std::array keywords{"FOG_LINEAR", "FOG_EXPONENTIAL", "FOG_EXPONENTIAL_SQUARED"};
  Ref<Material> material = Context().PlainMaterial("Fog");
  material->SetColor(Ids::Color, *RenderSettings::FogColor);
  material->SetFloat(Ids::Density, *RenderSettings::FogDensity);
  material->SetFloat(Ids::Start, *RenderSettings::FogStartDistance);
  material->SetFloat(Ids::End, *RenderSettings::FogEndDistance);
  // Modes 1 to 3 map to keywords 0 to 2, so mode 2 enables FOG_EXPONENTIAL. Another value enables
  // none, which also keeps the index inside the array.
  if (int mode = *RenderSettings::FogMode; mode >= 1 && mode <= 3) material->EnableKeyword(keywords[mode - 1]);

  FxCommands::Open(buffer, Ids::Copy, Context().Size(), FilterMode::Bilinear, Context().PictureFormat(),
                   RenderTextureReadWrite::Default, 24);
  buffer.Blit(RenderTarget::Camera(), Ids::Copy);
  buffer.Blit(Ids::Copy, RenderTarget::Camera(), material, Settings().ExcludeSkybox ? 1 : 0);
  buffer.ReleaseTemporaryRT(Ids::Copy);
}

}  // namespace game
