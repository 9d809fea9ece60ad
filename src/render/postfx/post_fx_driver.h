#pragma once

#include "platform/graphics/camera_listener.h"
#include "platform/ui/gui.h"
#include "render/postfx/post_fx_profile.h"

namespace game {

/// Applies the effects of a profile to the camera on the same object.
class PostFxDriver : public Behaviour, public CameraListener, public ImageEffect, public GuiListener {
 public:
  Ref<PostFxProfile> Profile;
  FIELDS(Behaviour, Profile)
  // Jitter in pixels; if empty, uses the camera's own projection.
  std::function<Matrix4x4(Vector2 jitter)> JitteredProjection;

  PostFxDriver();
  ~PostFxDriver() override;

  void ResetTemporalEffects();

  void OnEnable() override;
  void OnPreCull() override;
  void OnPreRender() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void OnPostRender() override;
  void OnGUI() override;
  void OnDisable() override;

 private:
  class Stack;
  bool IsPrepared() const;

  std::unique_ptr<Stack> stack;  // exists while enabled
};

}  // namespace game
