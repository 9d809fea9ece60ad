/*
 * Provides the support checks, material creation and blur helpers that camera effects share. For
 * each image, BlitFxBase calls PrepareResources and then either Render or a plain copy. Prepare is
 * the usual body of PrepareResources: it probes the machine, makes the materials and reports the
 * result. Supported and lacksShader carry failures from those steps back to OnRenderImage.
 */
#include "render/postfx/standalone/blit_fx_base.h"

#include "render/postfx/standalone/legacy_fx_drawing.h"

namespace game {

static const bool hasShaders = DefineFxShaders({{"SeparableBlur"}});

bool BlitFxBase::PrepareResources() {
  // Reached only by an effect without its own version; the warning points to that, and the current
  // support state is returned.
  Debug::LogWarning("The effect " + ToText() + " does not override PrepareResources");
  return Supported;
}

void BlitFxBase::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // A missing shader does not clear Supported, so PrepareResources can still return true. This
  // flag catches that case, and is reset for each image so that an old failure does not linger.
  lacksShader = false;
  if (!PrepareResources() || lacksShader) return Graphics::Blit(source, destination);
  Render(source, destination);
}

bool BlitFxBase::ProbeSupport(bool needDepth, bool needHdr) {
  // Starts from true on each call, so it must run before the materials are made; otherwise it
  // would wipe out a failure found there.
  Supported = true;
  HdrTexturesSupported = FxGraphicsUtil::Supports(RenderTextureFormat::ARGBHalf);
  ComputeSupported = FxGraphicsUtil::SupportsComputeEffects();
  const bool hasDepth = !needDepth || FxGraphicsUtil::Supports(RenderTextureFormat::Depth);
  if (needDepth && hasDepth) OwnCamera()->DepthTextureMode |= DepthTexture::Depth;
  if (!hasDepth || (needHdr && !HdrTexturesSupported)) DisableUnsupported();
  return Supported;
}

// A missing shader disables the effect but leaves Supported alone, while an unsupported one clears
// it too. Both return an empty material.
Ref<Material> BlitFxBase::MaterialFor(const Ref<Shader>& shader, const Ref<Material>& cached) {
  if (!shader) {
    LogMissingShader();
    lacksShader = true;
    SetEnabled(false);
    return {};
  }
  if (shader->IsSupported) return MaterialForQuiet(shader, cached);
  DisableUnsupported();
  Debug::Log("The shader " + shader->ToText() + " of " + ToText() + " is not supported on this machine");
  return {};
}

Ref<Material> BlitFxBase::MaterialForQuiet(const Ref<Shader>& shader, const Ref<Material>& cached) {
  if (!shader) LogMissingShader();
  if (!IsUsable(shader)) return {};
  // Reuses the cached material only if it was made from this shader; a changed shader gets a new
  // one.
  return cached && cached->Shader() == shader ? cached : FxGraphicsUtil::NewMaterial(shader, FxHideFlags::NotSaved);
}

// Needs a shader that is not null, since it logs its text. The result is false in each case, so a
// caller can return it directly.
bool BlitFxBase::RejectShader(const Ref<Shader>& shader) {
  Debug::Log("The effect " + ToText() + " does not use the shader " + shader->ToText());
  if (!shader->IsSupported) DisableUnsupported();
  return false;
}

void BlitFxBase::DisableUnsupported() {
  SetEnabled(false);
  Supported = false;
}

void BlitFxBase::WarnDisabled() const {
  Debug::LogWarning("The effect " + ToText() + " is not supported on this machine");
}
void BlitFxBase::LogMissingShader() const { Debug::Log("A shader is missing in " + ToText()); }

void BlitFxBase::DrawEdgeQuads(const Ref<RenderTexture>& destination, const Ref<Material>& material) {
  LegacyFxDrawing::DrawEdgeStrips(destination, material);
}

void BlitFxBase::MakeMaterials(std::initializer_list<ShaderPair> pairs) {
  // A pair holds a reference to the effect's own field, so the assignment updates that field
  // although the pair is const. A failed shader leaves the field empty.
  for (const ShaderPair& pair : pairs) pair.Material = MaterialFor(pair.Shader, pair.Material);
}

bool BlitFxBase::ReportSupport() const {
  if (!Supported) WarnDisabled();
  return Supported;
}

bool BlitFxBase::Prepare(bool needDepth, std::initializer_list<ShaderPair> pairs) {
  ProbeSupport(needDepth);
  MakeMaterials(pairs);
  return ReportSupport();
}

Ref<Material> ShaderFxBase::GetMaterial() { return LazyMaterial(EffectShader, MaterialCache); }

void ShaderFxBase::Start() {
  if (!IsUsable(EffectShader)) SetEnabled(false);
}

void BlitFxUtil::Blit(const Ref<Texture>& source, const Ref<RenderTexture>& destination) {
  Graphics::Blit(source, destination);
}

void BlitFxUtil::BlitWithMaterial(const Ref<Material>& material, const Ref<Texture>& source,
                                  const Ref<RenderTexture>& destination) {
  Graphics::Blit(source, destination, material);
}

void BlitFxUtil::RenderDistortion(const Ref<Material>& material, const Ref<Texture>& source,
                                  const Ref<RenderTexture>& destination, float angle, Vector2 center, Vector2 radius) {
  // A negative texel height marks a picture stored upside down. A centre at 0.3 then moves to 0.7,
  // and the angle changes sign to keep the visible direction of rotation.
  if (const bool isUpsideDown = source->TexelSize().Y < 0; isUpsideDown) {
    center.Y = 1 - center.Y;
    angle = -angle;
  }
  material->SetMatrix("_Rotation", Matrix4x4::Rotate(Quaternion::Euler(0, 0, angle)));
  material->SetVector("_CenterRadius", {center.X, center.Y, radius.X, radius.Y});
  material->SetFloat("_Angle", angle * Mathf::Deg2Rad);
  Graphics::Blit(source, destination, material);
}

void BlurAlong(const Vector4& offsets, TemporaryTexture& picture, const Ref<Material>& material, int pass) {
  material->SetVector(BlurOffsetsId, offsets);
  picture.Filter(material, pass);
}

void BlurAlong(const Vector4& offsets, const Ref<Texture>& from, const Ref<RenderTexture>& to,
               const Ref<Material>& material, int pass) {
  material->SetVector(BlurOffsetsId, offsets);
  Graphics::Blit(from, to, material, pass);
}

// Offsets are shares of the picture, so the horizontal one is divided by the aspect to cover the
// same distance. At 1920 by 1080 and spread 1, both come to about 2.1 pixels.
void BlurBothWays(float spread, float aspect, TemporaryTexture& picture, const Ref<Material>& material, int pass) {
  BlurAlong({0, spread * BlurBasePixel}, picture, material, pass);
  BlurAlong({spread / aspect * BlurBasePixel, 0}, picture, material, pass);
}

// Returns a reference to the caller's field, so the result is valid only as long as that field
// exists.
const Ref<Material>& LazyMaterial(const Ref<Shader>& shader, Ref<Material>& cached, int hideFlags) {
  if (!cached) cached = FxGraphicsUtil::NewMaterial(shader, hideFlags);
  return cached;
}

}  // namespace game
