/*
 * Bends the picture in a single draw, with the strengths scaled to the shape of the source.
 */
#include "extras/render/postfx/standalone/picture_bending.h"

namespace game {

static const bool hasShaders = DefineFxShaders({{"Barrel"}, {"Swirl"}, {"Whirl"}});

void BarrelLensFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // The aspect ratio scales only x: at 16:9 a StrengthX of 0.05 counts as about 0.089.
  const Vector2 bend = Vector2(StrengthX * FxSize::Of(source).Aspect(), StrengthY) * (80 * BlurBasePixel);
  Material->SetVector("_Intensity", {bend.X, bend.Y, bend.X, bend.Y});
  Graphics::Blit(source, destination, Material);
}

}  // namespace game
