/*
 * Draws the picture of the camera through the material that Awake made, so Awake must run first.
 */
#include "extras/render/postfx/standalone/shader_pass.h"

#include "platform/graphics/drawing.h"

namespace game {

static const bool hasShader = DefineFxShaders({{"Sepia"}});

void MaterialPassEffect::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  Graphics::Blit(source, destination, Material);
}

}  // namespace game
