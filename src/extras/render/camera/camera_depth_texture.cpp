/*
 * Sets the camera's depth texture mode to 1 at start if `DepthTextures()` is 0.
 */
#include "extras/render/camera/camera_depth_texture.h"

#include "platform/graphics/camera.h"

namespace game {

void CameraDepthTexture::Start() {
  const Ref<Camera> camera = GetComponent<Camera>();
  if (camera->DepthTextures() == 0) camera->DepthTextureMode = 1;
}

}  // namespace game
