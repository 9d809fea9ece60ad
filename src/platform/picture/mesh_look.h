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
  Vector2 TrackScroll;                   // along the texture: of what lies left in it, and of what lies right
  bool IsLit = false, IsShaded = false;  // by each light, or by the time of the day alone
  bool HoldsEnd = false;                 // the alpha of its vertices says when it ends
  Blending Blend = Blending::Blended;
  bool WritesDepth = false;
  float DepthOffset = 0;
  int Queue = 0;  // in which it is drawn

  /// Drawn over it.
  struct {
    std::shared_ptr<const Picture> Texture;
    float Strength = 0;
    Vector2 UvScale;
  } Pattern;
  struct {
    std::shared_ptr<const Picture> Texture;
    float Progress = 0, Angle = 0;  // from end to end; radians about the upright axis
  } Sweep;
  struct {
    std::shared_ptr<const Picture> Texture;
    float Strength = 0;
  } Mirror;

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
