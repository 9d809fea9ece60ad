#pragma once

#include "render/postfx/fx_graphics.h"

namespace game {

/// Renders a camera's depth and normals with a hidden camera, in place of the engine's own texture.
class DepthNormalsRenderer {
 public:
  static constexpr bool Enabled = true;
  static inline const PropertyId TextureId = "_CameraDepthNormalsTexture";

  void Render(const Ref<Camera>& camera);
  void ReleaseTexture() { texture = {}; }
  void Dispose();

 private:
  void CreateHiddenCamera();
  void Imitate(const Ref<Camera>& camera);

  Ref<Shader> replacementShader;
  Ref<Camera> hiddenCamera;
  TemporaryTexture texture;
};

}  // namespace game
