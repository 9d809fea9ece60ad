#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "platform/core/geometry.h"
#include "platform/core/per_run.h"
#include "platform/graphics/drawn_shape.h"
#include "platform/graphics/property_values.h"

namespace platform {

class Camera;
class Material;
class RenderTexture;
class Renderer;
class Shader;

inline constexpr int AllPasses = -1;

enum class DrawKind { Camera, Clear, Discard, Blit, Mesh, Renderer, Shape, Procedural, Compute, Gizmo, Gui };
NAMES(DrawKind, Camera, Clear, Discard, Blit, Mesh, Renderer, Shape, Procedural, Compute, Gizmo, Gui)

/// One thing that was drawn.
struct DrawRecord {
  DrawKind Kind;
  std::string Label = {};                        // name of a command buffer, kernel, gizmo or GUI call
  Ref<platform::Texture> Source = {};            // null if the draw reads nothing or the screen
  std::vector<Ref<RenderTexture>> Targets = {};  // empty for the screen
  Ref<platform::Material> Material = {};
  int Pass = AllPasses;
  Ref<platform::Mesh> Mesh = {};
  Ref<platform::Renderer> Renderer = {};
  int SubMesh = 0, Layer = 0;
  bool CastShadows = true, ReceiveShadows = true;
  Matrix4x4 Matrix = Matrix4x4::Identity;  // set for a mesh
  DrawnShape Shape = {};
  std::vector<Vector3> Points = {};  // points of a gizmo, offsets of a blit, or groups of a dispatch
  platform::Color Color = {};        // set for a clear or gizmo
  platform::Rect Area = {};          // set for a GUI call

  // A copy of the material's values, because code changes a material between draws.
  Ref<platform::Shader> Shader = {};
  PropertyValues Values = {};
  std::set<std::string> Keywords = {};
  void TakeMaterial();

  // Filled by the log.
  Ref<platform::Camera> Camera = {};                          // the camera that was rendering
  std::map<int, Ref<ComputeBuffer>> RandomWriteTargets = {};  // buffers that shaders could write to
};

/// Everything that was drawn in this frame, in order.
struct DrawLog {
  static inline PerRun<bool> Recording = true;  // false in the real program
  static const std::vector<DrawRecord>& Records();
  static int Count(DrawKind kind);
  static void Add(DrawRecord record);
};

}  // namespace platform
