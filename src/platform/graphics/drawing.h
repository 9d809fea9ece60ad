#pragma once

#include <vector>

#include "platform/core/per_run.h"
#include "platform/graphics/compute.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/render_texture.h"

namespace platform {

/// A mesh that cameras show for one frame.
struct PlacedMesh {
  Ref<platform::Mesh> Mesh;
  Matrix4x4 Matrix;
  Ref<platform::Material> Material;
  int SubMesh = 0, Layer = 0;
  Ref<platform::Camera> Camera = {};  // null for all cameras that show the layer
};

/// Draws immediately, into the DrawLog. Source and target may be the same texture. Without a target, it draws to the
/// screen.
struct Graphics {
  static void Blit(const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                   const Ref<Material>& material = {}, int pass = AllPasses);
  static void BlitMultiTap(const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                           const Ref<Material>& material, const std::vector<Vector2>& offsets);

  // All functions below draw into the last target that was set.
  static void SetRenderTarget(const Ref<RenderTexture>& target);
  static void SetRenderTarget(const std::vector<RenderBuffer>& colors, const RenderBuffer& depth);
  static const std::vector<Ref<RenderTexture>>& RenderTargets();  // empty for the screen
  static void Clear(bool depth, bool color, const Color& value);
  static void ClearWithSkybox(const Ref<Camera>& camera);
  static void DrawMeshNow(const Ref<Mesh>& mesh, const Matrix4x4& matrix, const Ref<Material>& material, int pass = 0);
  static void DrawShape(const Ref<Material>& material, int pass, const DrawnShape& shape);
  static void DrawProceduralIndirect(const Ref<Material>& material, int pass, Topology topology,
                                     const Ref<ComputeBuffer>& arguments, int byteOffset = 0);

  /// Draws a mesh in this frame, for one camera or for all cameras that show the layer.
  static void DrawMesh(const Ref<Mesh>& mesh, const Matrix4x4& matrix, const Ref<Material>& material, int layer,
                       const Ref<Camera>& camera = {}, int subMesh = 0, bool castShadows = true,
                       bool receiveShadows = true);
  static const std::vector<PlacedMesh>& PlacedMeshes();  // meshes of the last rendered frame

  static void SetRandomWriteTarget(int index, const Ref<ComputeBuffer>& buffer);  // for all later draws
  static void ClearRandomWriteTargets();
  static const std::map<int, Ref<ComputeBuffer>>& RandomWriteTargets();
  static inline PerRun<bool> InvertCulling = false;

  /// Returns the projection in the form of the graphics card: depth from 1 to 0, and upside down when drawing into a
  /// texture.
  static Matrix4x4 GetGPUProjectionMatrix(const Matrix4x4& projection, bool intoTexture);

  // Functions for cameras and command buffers, which create the records of their draws themselves.
  static void RestoreTargets(std::vector<Ref<RenderTexture>> targets);
  static void BlitTo(DrawRecord record, const Ref<RenderTexture>& destination);
  static void DrawIntoTargets(DrawRecord record);
};

}  // namespace platform
