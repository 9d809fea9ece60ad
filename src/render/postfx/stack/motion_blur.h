#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Blurs each pixel along its motion. Tiles store the fastest motion in their area.
class BlurReconstruction {
 public:
  BlurReconstruction();
  void Record(CommandBuffer& buffer, const MotionBlurFxSettings& settings, FxSize size, const RenderTarget& source,
              const RenderTarget& destination, const Ref<Material>& material) const;

 private:
  static constexpr RenderTextureFormat VectorFormat = RenderTextureFormat::RGHalf;
  RenderTextureFormat packedFormat;
};

struct HistoryFrame {
  TemporaryTexture Luma, Chroma;  // without compression, Luma contains the colours
  float Time = 0;                 // 0 if it was never recorded

  float Weight(float strength) const;
};

/// The last four frames.
class FrameHistory {
 public:
  FrameHistory();
  void Blend(CommandBuffer& buffer, float strength, const RenderTarget& source, const RenderTarget& destination,
             const Ref<Material>& material) const;
  void Push(CommandBuffer& buffer, const RenderTarget& source, FxSize size, const Ref<Material>& material);
  void Release() { frames = {}; }

 private:
  static constexpr int Length = 4;

  bool useCompression;
  RenderTextureFormat rawFormat;
  std::array<HistoryFrame, Length> frames;
  int lastFrame = 0;
};

/// Blurs moving objects, and blends earlier frames in.
class MotionBlurFx : public EffectWithModel<MotionBlurFxModel, PostFxCommandBufferEffect> {
 public:
  bool Active() const override;
  int CameraFlags() const override { return DepthTexture::Depth | DepthTexture::MotionVectors; }
  platform::CameraEvent CameraEvent() const override { return CameraEvent::BeforeImageEffects; }
  std::string BufferName() const override { return "Motion blur"; }
  void OnEnable() override { skipFrame = true; }
  void OnDisable() override;
  void Populate(CommandBuffer& buffer) override;

  void ResetHistory() { history.reset(); }

 private:
  std::optional<BlurReconstruction> reconstruction;
  std::optional<FrameHistory> history;
  bool skipFrame = true;  // the first frame has no motion data
};

}  // namespace game
