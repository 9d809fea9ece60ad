#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// A grid of arrows. The shader rotates and scales each one by the motion at its position.
struct ArrowField {
  Ref<platform::Mesh> Mesh;
  int Columns = 0, Rows = 0;

  void Build(int columns, int rows);
  void Release() { FxGraphicsUtil::DestroyLater(Mesh); }
};

/// Shows depth, normals or motion in place of the picture. Only its mode switches it on, not its model's switch.
class DebugViewFx : public EffectWithModel<DebugViewFxModel, PostFxCommandBufferEffect> {
 public:
  bool Active() const override { return CameraFlags() != DepthTexture::None; }
  int CameraFlags() const override;
  platform::CameraEvent CameraEvent() const override;
  std::string BufferName() const override { return "Debug view"; }
  void Populate(CommandBuffer& buffer) override;
  void OnDisable() override { arrows.Release(); }

 private:
  void ShowMotion(CommandBuffer& buffer, const Ref<Material>& material);
  void DrawArrows(CommandBuffer& buffer, const Ref<Material>& material);

  ArrowField arrows;
};

}  // namespace game
