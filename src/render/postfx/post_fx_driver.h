#pragma once

#include "platform/graphics/camera_listener.h"
#include "platform/ui/gui.h"
#include "render/postfx/post_fx_profile.h"

namespace game {

/// Gives the camera on its object the effects of a profile.
class PostFxDriver : public Behaviour, public CameraListener, public ImageEffect, public GuiListener {
 public:
  Ref<PostFxProfile> Profile;
  FIELDS(Behaviour, Profile)
  std::function<Matrix4x4(Vector2 jitter)> JitteredProjection;  // in pixels; none: made from the camera's own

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

  std::unique_ptr<Stack> stack;  // while it is enabled
};

}  // namespace game
