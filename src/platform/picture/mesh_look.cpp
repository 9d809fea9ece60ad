#include "platform/picture/mesh_look.h"

#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/quality.h"
#include "platform/picture/texture_picture.h"

namespace platform {
namespace {

constexpr int LastSolidQueue = 2000, FirstTransparentQueue = 3000;  // queues between them are marks on solid surfaces

const PropertyId PaintColor = "_PaintColor", ExtraColor = "_PaintExtraColor", Opacity = "_EffectFloat",
                 FadeProgress = "_FadeProgress", FrostLevel = "_TransitionLevel";
const PropertyId PaintPattern = "_PaintPattern", PatternMode = "_PaintInt", PatternStrength = "_PaintFloat";
const PropertyId TrackScrollId = "_TrackScroll", Reflection = "_Reflection", ReflectionColor = "_ReflectionColor";
const PropertyId FlashColor = "_FlashColor", FlashIntensity = "_FlashIntensity";
const PropertyId Strength = "Strength";
const PropertyId SweepTexture = "_SweepTex", SweepProgress = "_SweepProgress", SweepAngle = "_SweepAngle";

bool Has(const Material& material, PropertyId property) {
  return material.HasProperty(property) || material.Values().Contains(property);
}

/// Returns the texture of a surface, at the size that the quality settings allow.
std::shared_ptr<const Picture> SurfaceOf(const Ref<Texture>& texture) {
  std::shared_ptr<const Picture> picture = PictureOf(texture);
  for (int i = 0; i < *QualitySettings::MasterTextureLimit && picture && picture->Half; ++i) picture = picture->Half;
  return picture;
}

/// Returns the opacity of a vehicle that is fading in or out.
float Presence(const Material& material) {
  return material.HasProperty(Opacity) ? Mathf::Clamp01(material.GetFloat(Opacity)) : 1;
}

/// Adds the colour of an effect to the paint. The opacity stays the same.
Color WithExtra(const Color& tint, const Color& extra) {
  return {tint.R + extra.R, tint.G + extra.G, tint.B + extra.B, tint.A};
}

/// Applies the temperature effect of a vehicle: -1 is white with frost, 1 is red-hot.
Color WithEffect(const Color& tint, const Material& material) {
  constexpr Color heat{1, 0.3f, 0.08f}, frost{0.85f, 0.93f, 1};
  constexpr float strongest = 0.7f;  // keeps the paint recognisable
  if (!material.HasProperty(FadeProgress)) return tint;
  if (material.Shader()->FindProperty(FadeProgress)->Kind == PropertyKind::Color) {  // only wrecks have a colour here
    constexpr float coldest = 0.45f;
    const Color glow = material.GetColor(FadeProgress);
    return Color::Lerp(tint * (coldest + (1 - coldest) * Mathf::Clamp01(glow.B)), heat, glow.R * strongest / 2);
  }
  float effect = Mathf::Clamp(material.GetFloat(FadeProgress), -1, 1);
  if (material.HasProperty(FrostLevel)) effect = -Mathf::Clamp01(material.GetFloat(FrostLevel));
  return Color::Lerp(tint, effect > 0 ? heat : frost, std::fabs(effect) * strongest);
}

/// Brightens a surface that was hit, for a moment.
Color WithFlash(const Color& tint, const Material& material) {
  constexpr float strongest = 0.4f;  // the colours of paint and side stay recognisable
  const PropertyValues& values = material.Values();
  const float flash = values.Contains(FlashIntensity) ? Mathf::Clamp01(material.GetFloat(FlashIntensity)) : 0;
  return flash > 0 ? Color::Lerp(tint, material.GetColor(FlashColor), flash * strongest) : tint;
}

}  // namespace

MeshLook::MeshLook(const Material& material)
    : Texture(SurfaceOf(material.MainTexture())),
      UvScale(material.MainTextureScale()),
      UvOffset(material.MainTextureOffset()),
      Queue(material.RenderQueue()) {
  if (Has(material, Material::ColorProperty)) Tint = material.Color();
  if (Has(material, PaintColor)) Tint = Tint * material.GetColor(PaintColor);
  if (Has(material, ExtraColor)) Tint = WithExtra(Tint, material.GetColor(ExtraColor));
  int queue = material.Shader() ? material.Shader()->Definition().Queue : LastSolidQueue;
  if (queue <= LastSolidQueue) {
    IsLit = WritesDepth = true;
    Tint = WithFlash(WithEffect(Tint, material), material);
    Tint.A = Presence(material);
    if (Tint.A == 1) {
      Blend = Blending::Solid;
    } else {
      // Draws a fading object after the marks on the ground, so that they stay visible through it.
      Queue = std::max(Queue, FirstTransparentQueue);
    }
  } else if (queue < FirstTransparentQueue) {
    IsShaded = true;
    DepthOffset = 0.002f;
    HoldsEnd = material.GetTag("Alpha") == "End";
  } else {
    Tint.A *= Presence(material);
    if (material.HasProperty(Strength)) Tint.A *= Mathf::Clamp01(material.GetFloat(Strength));
  }
  if (material.GetTag("Blend") == "Added") Blend = Blending::Added;

  const PropertyValues& values = material.Values();
  if (values.Contains(TrackScrollId)) TrackScroll = static_cast<Vector2>(material.GetVector(TrackScrollId));
  if (int mode = values.Contains(PaintPattern) ? material.GetInt(PatternMode) : 0; mode > 0) {
    constexpr int stretched = 2;
    constexpr float once = 0.15f;  // repetitions per metre: once over a whole vehicle
    Pattern = {PictureOf(material.GetTexture(PaintPattern)), Mathf::Clamp01(material.GetFloat(PatternStrength)),
               Vector2::One * (mode == stretched ? once : 1)};
  }
  if (float progress = values.Contains(SweepTexture) ? material.GetFloat(SweepProgress) : 0; progress > 0)
    Sweep = {PictureOf(material.GetTexture(SweepTexture)), progress, material.GetFloat(SweepAngle)};
  if (values.Contains(Reflection)) {
    const float strength = values.Contains(ReflectionColor) ? material.GetColor(ReflectionColor).R : 0.5f;
    if (strength > 0) Mirror = {MirrorPictureOf(material.GetTexture(Reflection)), strength};
  }
}

}  // namespace platform
