#pragma once

#include "framework/framework.h"
#include "platform/core/curves.h"
#include "platform/ui/mesh_effect.h"

namespace game {

/// Colours a graphic with a gradient along one axis.
class GradientEffect : public BaseMeshEffect {
 public:
  enum class Directions { Horizontal = 0, Vertical = 1 };
  enum class BlendModes { Replace = 0, Add = 1, Multiply = 2 };

  Directions Direction = Directions::Horizontal;
  BlendModes BlendMode = BlendModes::Multiply;
  float Offset = 0;  // share of the graphic's size
  platform::Gradient Gradient{.ColorKeys = {{Color::Black, 0}, {Color::White, 1}}, .AlphaKeys = {{1, 0}, {1, 1}}};
  FIELDS(BaseMeshEffect, Direction, BlendMode, Offset, Gradient)

  void ModifyMesh(VertexHelper& mesh) override;
  Color Blend(const Color& vertex, const Color& gradient) const;
};

}  // namespace game
