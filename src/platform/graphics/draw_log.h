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
  std::string Label = {};                        // of a command buffer, kernel, gizmo or GUI call
  Ref<platform::Texture> Source = {};            // none: nothing was read, or the screen
  std::vector<Ref<RenderTexture>> Targets = {};  // none: the screen
  Ref<platform::Material> Material = {};
  int Pass = AllPasses;
  Ref<platform::Mesh> Mesh = {};
  Ref<platform::Renderer> Renderer = {};
  int SubMesh = 0, Layer = 0;
  bool CastShadows = true, ReceiveShadows = true;
  Matrix4x4 Matrix = Matrix4x4::Identity;  // of a mesh
  DrawnShape Shape = {};
  std::vector<Vector3> Points = {};  // of a gizmo; offsets of a blit; groups of a dispatch
  platform::Color Color = {};        // of a clear or gizmo
  platform::Rect Area = {};          // of a GUI call

  // What the material held at that moment, since one material is set anew between draws.
  Ref<platform::Shader> Shader = {};
  PropertyValues Values = {};
  std::set<std::string> Keywords = {};
  void TakeMaterial();

  // Filled by the log.
  Ref<platform::Camera> Camera = {};                          // that was rendering
  std::map<int, Ref<ComputeBuffer>> RandomWriteTargets = {};  // what shaders may write into
};

/// Everything that was drawn in this frame, in order.
struct DrawLog {
  static inline PerRun<bool> Recording = true;  // the real program switches it off
  static const std::vector<DrawRecord>& Records();
  static int Count(DrawKind kind);
  static void Add(DrawRecord record);
};

}  // namespace platform
