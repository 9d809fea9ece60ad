#pragma once

#include "extras/render/postfx/standalone/blooms.h"
#include "platform/graphics/command_buffer.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Lets selected renderers glow. The bloom on the same object uses their shapes, not the bright parts of the picture.
class HighlightMaskPass : public Behaviour, public ImageEffect {
 public:
  using Requires = Needs<QualityBloomFx>;

  Ref<Shader> MaskShader, GlowShader;
  std::vector<Ref<Renderer>> Targets;
  FIELDS(Behaviour, MaskShader, GlowShader, Targets)

  HighlightMaskPass() { Reset(); }
  void Reset();
  static Ref<CommandBuffer> CreateCommandBuffer();

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  Ref<CommandBuffer> buffer;
  Ref<Material> maskMaterial;
  Ref<RenderTexture> mask;
  Ref<QualityBloomFx> glow;
};

}  // namespace game
