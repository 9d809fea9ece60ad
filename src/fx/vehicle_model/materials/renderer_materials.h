#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Changes all materials of a renderer, after replacing shared ones with copies.
struct MaterialHelpers {
  static void SetShaderOnAll(const Ref<Renderer>& renderer, const Ref<Shader>& shader);
  /// Skips materials in which the property is a number.
  static void SetColorOnAll(const Ref<Renderer>& renderer, PropertyId property, const Color& color);
  /// `wantsColor` accepts colours and vectors; otherwise the property must be a number.
  static bool HasPropertyOfKind(const Ref<Material>& material, PropertyId property, bool wantsColor);
  static void SetAlpha(const Ref<Material>& material, PropertyId property, float alpha);
};

}  // namespace game
