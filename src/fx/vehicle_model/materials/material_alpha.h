#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"

namespace game {

/// How opaque things are: the alpha of their materials' main colours.
struct MaterialAlphaUtil {
  using Materials = std::vector<Ref<Material>>;

  // The renderers' own materials.
  static Materials CollectMaterials(const Ref<GameObject>& object);   // of it and all below, inactive ones too
  static Ref<Material> FirstMaterial(const Ref<GameObject>& object);  // of the first active renderer

  static float GetAlpha(const Ref<Material>& material) { return material->Color().A; }
  static void SetAlpha(const Ref<Material>& material, float alpha);  // clamps to 0..1
  static int SetAlphaAll(const Materials& materials, float alpha);   // gives their number
  static void SetOpaque(const Ref<Material>& material) { SetAlpha(material, 1); }
  static void SetInvisible(const Ref<Material>& material) { SetAlpha(material, 0); }
  static void SetTransparentTag(const Materials& materials, bool isTransparent);
  static int SetOverrideTag(const Materials& materials, const std::string& name, const std::string& value);
};

}  // namespace game
