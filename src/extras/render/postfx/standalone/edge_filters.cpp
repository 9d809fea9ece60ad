/*
 * Smooths or outlines edges with shader passes. One effect chooses a material by method number and
 * copies the picture unchanged if there is none; the other has a single material and chooses the
 * pass by its mode. PrepareResources makes the materials, so it has to succeed before they are of
 * use in Render. The outline effect also has to request depth textures from the camera, when it is
 * enabled and again after its mode changes.
 */
#include "extras/render/postfx/standalone/edge_filters.h"

namespace game {

static const bool hasShaders = DefineFxShaders({{"AaFast"},
                                                {"AaTuned"},
                                                {"AaAnisotropic"},
                                                {"AaPlain"},
                                                {"AaFromNormals", 2},
                                                {"AaSupersampling"},
                                                {"AaDirectional", 3},
                                                {"Outline", 5}});

std::array<Ref<Shader>, MultiAaFx::MethodCount> MultiAaFx::DefaultShaders() {
  // The order must match the enum, because Shaders and materials are indexed by method.
  return {FxShader("AaFast"),        FxShader("AaTuned"),         FxShader("AaAnisotropic"), FxShader("AaPlain"),
          FxShader("AaFromNormals"), FxShader("AaSupersampling"), FxShader("AaDirectional")};
}

bool MultiAaFx::PrepareResources() {
  ProbeSupport();
  for (int method : {Anisotropic, Plain, Fast, Tuned, FromNormals, Supersampling, Directional}) {
    materials[method] = MaterialForQuiet(Shaders[method], materials[method]);
  }
  // Only this shader is required. Another method may lack its material, and Render then just
  // copies the picture.
  if (!IsUsable(Shaders[Supersampling])) DisableUnsupported();
  return ReportSupport();
}

Ref<Material> MultiAaFx::CurrentMaterial() const {
  // Method is a plain int, so a number outside 0 to 6 gives null instead of reading past the
  // array.
  return Method >= 0 && Method < MethodCount ? materials[Method] : nullptr;
}

void MultiAaFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const Ref<Material> material = CurrentMaterial();
  if (!material) return Graphics::Blit(source, destination);
  switch (Method) {
    case Tuned:
      material->SetFloat("_EdgeThresholdMin", EdgeThresholdMin);
      material->SetFloat("_EdgeThreshold", EdgeThreshold);
      material->SetFloat("_EdgeSharpness", EdgeSharpness);
      return Graphics::Blit(source, destination, material);
    case Anisotropic:
      // The filtering level is raised for this one blit and then set to 0, whatever it was before.
      source->AnisoLevel = 4;
      Graphics::Blit(source, destination, material);
      source->AnisoLevel = 0;
      return;
    case FromNormals:
      source->AnisoLevel = 0;
      material->SetFloat("_OffsetScale", OffsetScale);
      material->SetFloat("_BlurRadius", BlurRadius);
      return Graphics::Blit(source, destination, material, ShowNormals ? 1 : 0);
    case Directional: {
      source->AnisoLevel = 0;
      // Pass 0 writes to a picture of the same size, which then feeds pass 1 or 2. The source
      // cannot be used directly by the second step.
      const auto edges = TemporaryTexture::Drawn(source, FxSize::Of(source), RenderTextureFormat::Default, material, 0);
      return Graphics::Blit(edges, destination, material, SharpVariant ? 2 : 1);
    }
    // Fast, Plain and Supersampling have no settings to send.
    default:
      return Graphics::Blit(source, destination, material);
  }
}

bool EdgeOutlineFx::PrepareResources() {
  const bool isSupported = Prepare(true, {{Shader, Material}});
  // Stores the new mode and compares the old one in a single step. After a change from 3 to 1 it
  // yields 3, which differs from 1, so the flags are set; the next call yields 1 and does nothing.
  if (std::exchange(previousMode, Mode) != Mode) SetCameraFlags();
  return isSupported;
}

void EdgeOutlineFx::OnEnable() {
  BlitFxBase::OnEnable();
  SetCameraFlags();
}

void EdgeOutlineFx::SetCameraFlags() const {
  // Flags are only added, so requests by other effects on the camera survive. For the same reason,
  // going from mode 1 to 2 leaves DepthNormals on. Mode 4 requests nothing.
  if (Mode == 0 || Mode == 1) OwnCamera()->DepthTextureMode |= DepthTexture::DepthNormals;
  if (Mode == 2 || Mode == 3) OwnCamera()->DepthTextureMode |= DepthTexture::Depth;
}

void EdgeOutlineFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  Material->SetVector("_Sensitivity", {DepthSensitivity, NormalsSensitivity, 1, NormalsSensitivity});
  Material->SetFloat("_EdgesOnly", EdgesOnly);
  Material->SetFloat("_SampleDistance", SampleDistance);
  Material->SetColor("_Background", EdgesOnlyBackground);
  Material->SetFloat("_Exponent", EdgeExponent);
  Material->SetFloat("_Threshold", LuminanceThreshold);
  // Mode goes in as the pass index without a check. The shader is defined with 5 passes, so it
  // must be 0 to 4.
  Graphics::Blit(source, destination, Material, Mode);
}

}  // namespace game
