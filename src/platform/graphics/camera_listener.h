#pragma once

#include "platform/core/ref.h"

namespace platform {

class RenderTexture;

/// What a camera tells the behaviours on its own object, and those on the objects that it shows. Only enabled ones
/// hear it, but anybody may call these.
class CameraListener {
 public:
  CameraListener();
  CameraListener(const CameraListener&) = delete;
  CameraListener& operator=(const CameraListener&) = delete;
  virtual ~CameraListener();

  virtual void OnPreCull() {}
  virtual void OnPreRender() {}
  virtual void OnPostRender() {}
  virtual void OnWillRenderObject() {}  // beside an enabled renderer, once for each camera: Camera::Current()
};

/// Changes the whole picture of the camera on its object. Effects work one after the other, in component order.
struct ImageEffect {
  virtual ~ImageEffect() = default;
  virtual void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) = 0;
};

}  // namespace platform
