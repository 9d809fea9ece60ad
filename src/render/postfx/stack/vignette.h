#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Darkens the borders of the picture.
class VignetteFx : public EffectWithModel<VignetteFxModel, PostFxCompositeEffect> {
 public:
  void Prepare(Material& material) override;
};

}  // namespace game
