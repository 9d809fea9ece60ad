#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Moves the view by less than a pixel in each frame, and accumulates the frames.
class TemporalAaFx : public EffectWithModel<AntiAliasFxModel> {
 public:
  bool Active() const override;
  int CameraFlags() const override { return DepthTexture::Depth | DepthTexture::MotionVectors; }
  void OnDisable() override;

  void ResetHistory() { resetsHistory = true; }
  void SetProjectionMatrix(const std::function<Matrix4x4(Vector2)>& jitteredProjection);
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination);
  Vector2 LastJitter() const { return lastJitter; }  // in shares of the picture's size

 private:
  Vector2 NextJitter();
  Matrix4x4 Jittered(Vector2 pixels) const;

  int sampleIndex = 0;
  bool resetsHistory = true;
  TemporaryTexture history;
  Vector2 lastJitter;
};

/// Smooths edges in a final pass.
class EdgeAaFx : public EffectWithModel<AntiAliasFxModel> {
 public:
  static constexpr std::string_view ShaderName = "EdgeAa";

  bool Active() const override { return PostFxEffect::Active() && Settings().Method == AntiAliasFxSettings::Edge; }
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) const;
};

}  // namespace game
