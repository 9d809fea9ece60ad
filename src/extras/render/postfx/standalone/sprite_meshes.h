#pragma once

#include "render/postfx/fx_graphics.h"

namespace game {

/// Meshes with one sprite for each pixel of a picture. All corners of a sprite are at its pixel; a shader moves them
/// apart.
template <int Corners, int SpritesPerMesh>
struct SpriteMeshes {
  static bool HasMeshes();
  static const std::vector<Ref<Mesh>>& GetMeshes(int width, int height);
  static Ref<Mesh> BuildMesh(int count, int firstPixel, int width, int height);
  static void Release();

 private:
  struct Built {
    std::vector<Ref<Mesh>> Meshes;
    FxSize Size;
  };
  static inline PerRun<Built> built;
};

// The largest meshes that 16-bit indexes allow.
using QuadSpriteMeshes = SpriteMeshes<4, 10833>;
using TriangleSpriteMeshes = SpriteMeshes<3, 21666>;
extern template struct SpriteMeshes<4, 10833>;
extern template struct SpriteMeshes<3, 21666>;

}  // namespace game
