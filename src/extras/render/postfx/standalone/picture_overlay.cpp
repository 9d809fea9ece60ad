/*
 * Blends a texture with the picture in a single draw, whose pass selects the way of blending.
 */
#include "extras/render/postfx/standalone/picture_overlay.h"

namespace game {

static const bool hasShader = DefineFxShaders({{"Overlay", 5}});

void OverlayFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // The four numbers form an identity matrix, so the overlay is not turned.
  Material->SetVector("_UvTransform", {1, 0, 0, 1});
  Material->SetFloat("_Intensity", Intensity);
  Material->SetTexture("_Overlay", OverlayTexture);
  Graphics::Blit(source, destination, Material, BlendPass);
}

}  // namespace game
