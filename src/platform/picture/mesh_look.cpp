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
  float presence = material.HasProperty(Opacity) ? Mathf::Clamp01(material.GetFloat(Opacity)) : 1;
  if (material.HasProperty(FadeProgress)) presence *= 1 - Mathf::Clamp01(material.GetFloat(FadeProgress));
  return presence;
}

}  // namespace

MeshLook::MeshLook(const Material& material)
    : Texture(PictureOf(material.MainTexture())),
      UvScale(material.MainTextureScale()),
      UvOffset(material.MainTextureOffset()) {
  if (Has(material, Material::ColorProperty)) Tint = material.Color();
  if (Has(material, PaintColor)) Tint = Tint * material.GetColor(PaintColor);
  int queue = material.Shader() ? material.Shader()->Definition().Queue : LastSolidQueue;
  if (queue <= LastSolidQueue) {
    IsLit = WritesDepth = true;
    Tint.A = Presence(material);
    if (Tint.A == 1) Blend = Blending::Solid;
  } else if (queue < FirstTransparentQueue) {
    DepthOffset = 0.002f;
  }
  if (material.GetTag("Blend") == "Added") Blend = Blending::Added;
}

}  // namespace platform
