#pragma once

#include <functional>
#include <map>
#include <vector>

#include "platform/graphics/drawing.h"

namespace platform {

/// The source or target of a command buffer. The default is the screen as a target, and no texture as a source.
class RenderTarget {
 public:
  RenderTarget() = default;
  RenderTarget(const Ref<Texture>& texture) : texture(texture) {}
  RenderTarget(const Ref<RenderTexture>& texture) : texture(texture) {}
  RenderTarget(PropertyId texture) : property(texture.Id) {}  // the temporary texture with this name, or the global one
  static RenderTarget Camera() { return BuiltIn(2); }
  static RenderTarget GBuffer(int layer) { return BuiltIn(10 + layer); }
  static RenderTarget BuiltIn(int number);

 private:
  friend class BufferRun;
  Ref<Texture> texture;
  int property = 0, builtIn = 0;
};

/// Runs the command buffers of one camera. They share temporary textures, which are released at the end.
class BufferRun {
 public:
  BufferRun() = default;
  BufferRun(const BufferRun&) = delete;
  BufferRun& operator=(const BufferRun&) = delete;
  ~BufferRun();

  void Open(PropertyId property, const Ref<RenderTexture>& temporary);
  void Close(PropertyId property);
  Ref<Texture> Find(const RenderTarget& place);
  Ref<RenderTexture> FindTarget(const RenderTarget& place);

 private:
  std::map<int, Ref<RenderTexture>> temporaries;  // by property; parts of the G-buffer have the key -1 - layer
};

/// Draw commands that are recorded once and run by a camera. Values of materials are copied when a command is recorded,
/// global values are read when it runs.
class CommandBuffer final : public Object {
 public:
  void Clear() { commands.clear(); }
  void GetTemporaryRT(PropertyId property, int width, int height, int depth = 0,  // -1 × -1 means the camera's size
                      FilterMode filter = FilterMode::Bilinear,
                      RenderTextureFormat format = RenderTextureFormat::Default,
                      RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default);
  void ReleaseTemporaryRT(PropertyId property);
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

  void Execute(BufferRun& run) const;  // called by the camera

 private:
  using Command = std::function<void(BufferRun&)>;
  void Add(Command command) { commands.push_back(std::move(command)); }
  DrawRecord Recorded(DrawRecord record) const;  // with a copy of the material's present values

  std::vector<Command> commands;
};

}  // namespace platform
