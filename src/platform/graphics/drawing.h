#pragma once

#include <variant>
#include <vector>

#include "platform/core/per_run.h"
#include "platform/graphics/compute.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/render_texture.h"

namespace platform {

class Camera;
class Material;

inline constexpr int AllPasses = -1;

struct ShapeVertex {
  Vector3 Position;
  Vector2 Uv, Uv2;
};
enum class Projection {
  Unit,      // from 0 to 1 across the target
  Identity,  // clip space
};
/// Vertices that are drawn directly, without a mesh.
struct DrawnShape {
  std::variant<platform::Projection, Matrix4x4> Projection = platform::Projection::Unit;
  platform::Topology Topology = platform::Topology::Quads;
  std::vector<ShapeVertex> Vertices;
};

/// Draws at once, into the DrawLog. Source and target may be the same texture; without a target it is the screen.
struct Graphics {
  static void Blit(const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                   const Ref<Material>& material = {}, int pass = AllPasses);
  static void BlitMultiTap(const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                           const Ref<Material>& material, const std::vector<Vector2>& offsets);

  static void SetRenderTarget(const Ref<RenderTexture>& target);
  static void SetRenderTarget(const std::vector<RenderBuffer>& colors, const RenderBuffer& depth);
  static std::vector<Ref<RenderTexture>> RenderTargets();
  static void Clear(bool depth, bool color, const Color& value);
  static void ClearWithSkybox(const Ref<Camera>& camera);

  /// For this frame's cameras that show the layer, or for one of them.
  static void DrawMesh(const Ref<Mesh>& mesh, const Matrix4x4& matrix, const Ref<Material>& material, int layer,
                       const Ref<Camera>& camera = {}, int subMesh = 0);
  static void DrawMeshNow(const Ref<Mesh>& mesh, const Matrix4x4& matrix, const Ref<Material>& material, int pass = 0);
  static void DrawShape(const Ref<Material>& material, int pass, const DrawnShape& shape);
  static void DrawProceduralIndirect(const Ref<Material>& material, int pass, Topology topology,
                                     const Ref<ComputeBuffer>& arguments, int byteOffset = 0);

  static void SetRandomWriteTarget(int index, const Ref<ComputeBuffer>& buffer);
  static void ClearRandomWriteTargets();
  static PerRun<bool> InvertCulling;

  /// The projection as the graphics card wants it: depth from 1 to 0, upside down when drawing into a texture.
  static Matrix4x4 GetGPUProjectionMatrix(const Matrix4x4& projection, bool intoTexture);
};

}  // namespace platform
