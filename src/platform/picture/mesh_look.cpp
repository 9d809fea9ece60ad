#include "platform/picture/mesh_look.h"

#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/picture/texture_picture.h"

namespace platform {
namespace {

constexpr int LastSolidQueue = 2000, FirstTransparentQueue = 3000;  // between them: marks on what is solid

const PropertyId PaintColor = "_PaintColor", Opacity = "_EffectFloat", FadeProgress = "_FadeProgress";

bool Has(const Material& material, PropertyId property) {
  return material.HasProperty(property) || material.Values().Contains(property);
}

/// How much is left of a vehicle that appears or vanishes.
float Presence(const Material& material) {
  return material.HasProperty(Opacity) ? Mathf::Clamp01(material.GetFloat(Opacity)) : 1;
}

/// The effect on a vehicle runs from -1, all white with frost, to 1, red-hot.
Color WithEffect(const Color& tint, const Material& material) {
  constexpr Color heat{1, 0.3f, 0.08f}, frost{0.85f, 0.93f, 1};
  constexpr float strongest = 0.7f;  // the paint can still be told
  if (!material.HasProperty(FadeProgress)) return tint;
  const float effect = Mathf::Clamp(material.GetFloat(FadeProgress), -1, 1);
  return Color::Lerp(tint, effect > 0 ? heat : frost, std::fabs(effect) * strongest);
}

}  // namespace

MeshLook::MeshLook(const Material& material)
    : Texture(PictureOf(material.MainTexture())),
      UvScale(material.MainTextureScale()),
      UvOffset(material.MainTextureOffset()),
      Queue(material.RenderQueue()) {
  if (Has(material, Material::ColorProperty)) Tint = material.Color();
  if (Has(material, PaintColor)) Tint = Tint * material.GetColor(PaintColor);
  int queue = material.Shader() ? material.Shader()->Definition().Queue : LastSolidQueue;
  if (queue <= LastSolidQueue) {
    IsLit = WritesDepth = true;
    Tint = WithEffect(Tint, material);
    Tint.A = Presence(material);
    if (Tint.A == 1) {
      Blend = Blending::Solid;
    } else {
      Queue = std::max(Queue, FirstTransparentQueue);  // the marks on the ground are seen through it
    }
  } else if (queue < FirstTransparentQueue) {
    DepthOffset = 0.002f;
  }
  if (material.GetTag("Blend") == "Added") Blend = Blending::Added;
}

}  // namespace platform
