#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Writes to all materials of a renderer, which become its own.
struct MaterialHelpers {
  static void SetShaderOnAll(const Ref<Renderer>& renderer, const Ref<Shader>& shader);
  /// Passes over those whose property of this name is a number.
  static void SetColorOnAll(const Ref<Renderer>& renderer, PropertyId property, const Color& color);
  /// A colour or vector, otherwise a number.
  static bool HasPropertyOfKind(const Ref<Material>& material, PropertyId property, bool wantsColor);
  static void SetAlpha(const Ref<Material>& material, PropertyId property, float alpha);
};

}  // namespace game
