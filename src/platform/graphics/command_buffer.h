#pragma once

#include <functional>
#include <map>
#include <vector>

#include "platform/graphics/drawing.h"

namespace platform {

class Renderer;

/// What a command buffer reads from or draws into; by default nothing, as a target the screen.
class RenderTarget {
 public:
  RenderTarget() = default;
  RenderTarget(const Ref<Texture>& texture) : texture(texture) {}
  RenderTarget(const Ref<RenderTexture>& texture) : texture(texture) {}
  RenderTarget(PropertyId temporary) : temporary(temporary.Id) {}
  static RenderTarget Camera() { return BuiltIn(2); }
  static RenderTarget GBuffer(int layer) { return BuiltIn(10 + layer); }
  static RenderTarget BuiltIn(int number);

 private:
  friend class CommandBuffer;
  Ref<Texture> texture;
  int temporary = 0, builtIn = 0;
};

/// Temporary textures that the buffers of one camera share while it renders.
using BufferTemporaries = std::map<int, Ref<RenderTexture>>;

/// Draws that are recorded once and run by a camera. Material values are taken when a draw is recorded, global ones are
/// set when it runs.
class CommandBuffer final : public Object {
 public:
  void Clear() { commands.clear(); }
  void GetTemporaryRT(PropertyId temporary, int width, int height, int depth = 0,  // -1 × -1: the camera's size
                      FilterMode filter = FilterMode::Bilinear,
                      RenderTextureFormat format = RenderTextureFormat::Default,
                      RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default);
  void ReleaseTemporaryRT(PropertyId temporary);
  void SetRenderTarget(const RenderTarget& target);
  void SetRenderTarget(const std::vector<RenderTarget>& colors, const RenderTarget& depth);
  void ClearRenderTarget(bool depth, bool color, const Color& value, float depthValue = 1);

  void Blit(const RenderTarget& source, const RenderTarget& destination, const Ref<Material>& material = {},
            int pass = AllPasses);
  void DrawMesh(const Ref<Mesh>& mesh, const Matrix4x4& matrix, const Ref<Material>& material, int subMesh = 0,
                int pass = AllPasses);
  void DrawRenderer(const Ref<Renderer>& renderer, const Ref<Material>& material, int subMesh = 0,
                    int pass = AllPasses);

  void SetGlobalFloat(PropertyId property, float value);
  void SetGlobalVector(PropertyId property, const Vector4& value);
  void SetGlobalTexture(PropertyId property, const RenderTarget& value);

  void Execute(BufferTemporaries& temporaries) const;  // for the camera

 private:
  using Command = std::function<void(BufferTemporaries&)>;
  std::vector<Command> commands;
};

}  // namespace platform
