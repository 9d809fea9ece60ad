#pragma once

#include <set>
#include <string>
#include <vector>

#include "platform/core/geometry.h"
#include "platform/core/per_run.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/property_values.h"

namespace platform {

class Camera;
class Material;
class RenderTexture;
class Renderer;
class Shader;

enum class DrawKind { Camera, Clear, Discard, Blit, Mesh, Renderer, Shape, Procedural, Compute, Gizmo, Gui };
NAMES(DrawKind, Camera, Clear, Discard, Blit, Mesh, Renderer, Shape, Procedural, Compute, Gizmo, Gui)

/// One thing that was drawn, with the material's values at that moment: one material is set anew between draws.
struct DrawRecord {
  DrawKind Kind;
  std::string Label;                        // command buffer, compute kernel, text of a GUI call; else empty
  Ref<platform::Texture> Source;            // none: nothing was read, or the screen
  std::vector<Ref<RenderTexture>> Targets;  // a none among them: the screen
  Ref<platform::Material> Material;
  int Pass = -1;  // all
  Ref<platform::Mesh> Mesh;
  int SubMesh = 0;
  Ref<platform::Renderer> Renderer;
  Matrix4x4 Matrix = Matrix4x4::Identity;
  std::vector<Vector3> Points;  // of shapes and gizmos; tap offsets of a blit; groups of a dispatch
  std::vector<Vector2> Uv;      // of shapes
  platform::Color Color;        // of clears and gizmos
  platform::Rect Area;          // of GUI calls

  // Filled by the log.
  Ref<platform::Camera> Camera;  // that was rendering
  Ref<platform::Shader> Shader;
  PropertyValues Values;
  std::set<std::string> Keywords;
};

/// Everything that was drawn in this frame, in order.
struct DrawLog {
  static PerRun<bool> Recording;  // the real program switches it off
  static const std::vector<DrawRecord>& Records();
  static int Count(DrawKind kind);
  static void Add(DrawRecord record);
};

}  // namespace platform
