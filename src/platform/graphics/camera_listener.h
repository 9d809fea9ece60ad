#pragma once

#include "platform/core/ref.h"

namespace platform {

class RenderTexture;

/// Callbacks that a camera sends to behaviours on its own object and on the objects that it shows. The camera calls
/// them only on enabled behaviours.
class CameraListener {
 public:
  CameraListener();
  CameraListener(const CameraListener&) = delete;
  CameraListener& operator=(const CameraListener&) = delete;
  virtual ~CameraListener();

  virtual void OnPreCull() {}
  virtual void OnPreRender() {}
  virtual void OnPostRender() {}
  /// Called on an object with an enabled renderer, by each camera that shows the object's layer. `Camera::Current()` is
  /// this camera.
  virtual void OnWillRenderObject() {}
};

/// Changes the whole picture of the camera on the same object. Effects are applied in the order of the components.
struct ImageEffect {
  virtual ~ImageEffect() = default;
  virtual void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) = 0;
};

}  // namespace platform
