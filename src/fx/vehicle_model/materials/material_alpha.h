#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"

namespace game {

/// Reads and changes the opacity of objects: the alpha of their materials' main colours.
struct MaterialAlphaUtil {
  using Materials = std::vector<Ref<Material>>;

  /// Returns the materials of the object and of everything below it, including inactive objects. Replaces shared
  /// materials with copies first.
  static Materials CollectMaterials(const Ref<GameObject>& object);
  /// Returns the first material of the first active renderer. Replaces a shared material with a copy first.
  static Ref<Material> FirstMaterial(const Ref<GameObject>& object);

  static float GetAlpha(const Ref<Material>& material) { return material->Color().A; }
  static void SetAlpha(const Ref<Material>& material, float alpha);  // clamps to 0..1
  static int SetAlphaAll(const Materials& materials, float alpha);   // returns the number of materials
  static void SetOpaque(const Ref<Material>& material) { SetAlpha(material, 1); }
  static void SetInvisible(const Ref<Material>& material) { SetAlpha(material, 0); }
  static void SetTransparentTag(const Materials& materials, bool isTransparent);
  static int SetOverrideTag(const Materials& materials, const std::string& name, const std::string& value);
};

}  // namespace game
