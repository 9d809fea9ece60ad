#pragma once

#include "platform/core/ref.h"
#include "platform/picture/draw_list.h"

namespace platform {

class Material;

/// What the rasteriser can do of a material. The default is white and transparent.
struct MeshLook {
  MeshLook() = default;
  explicit MeshLook(const Material& material);

  Color Tint = Color::White;
  std::shared_ptr<const Picture> Texture;
  Vector2 UvScale = Vector2::One, UvOffset;
  bool IsLit = false;
  Blending Blend = Blending::Blended;
  bool WritesDepth = false;
  float DepthOffset = 0;
  int Queue = 0;  // in which it is drawn

  DrawBatch BatchOf(std::size_t first, std::size_t count) const {
    return {.First = first,
            .Count = count,
            .Texture = Texture,
            .Blend = Blend,
            .WritesDepth = WritesDepth,
            .DepthOffset = DepthOffset};
  }
};

}  // namespace platform
