#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/render_texture.h"

namespace game {

class RenderScalePresenter;

/// Lets a camera render a smaller picture, which a second camera enlarges to the screen.
class RenderScaleCamera : public Behaviour {
 public:
  static constexpr float Scale = 0.7f;

  FIELDS(Behaviour)
  Ref<Camera> OwnCamera;
  Ref<RenderTexture> Target;
  Ref<RenderScalePresenter> Presenter;

  static void Apply(const Ref<Camera>& camera, bool on);
  void OnEnable() override;
  void LateUpdate() override { PrepareTarget(); }
  void OnDisable() override;
  void PrepareTarget();
  void ReleaseTarget();
  void PresentTo(const Ref<RenderTexture>& destination) const;

 private:
  Routine ClearTargetAtFrameEnd();
};

/// On the second camera of a RenderScaleCamera. It renders no objects, and only enlarges the picture.
class RenderScalePresenter : public Behaviour, public ImageEffect {
 public:
  FIELDS(Behaviour)
  Ref<RenderScaleCamera> Owner;

  static Ref<RenderScalePresenter> Create(const Ref<RenderScaleCamera>& owner, float depth);
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

}  // namespace game
