#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Changes colours by a lookup table that a designer has created.
class CustomLutFx : public EffectWithModel<CustomLutFxModel, PostFxCompositeEffect> {
 public:
  bool Active() const override;
  void Prepare(Material& material) override;
  void DrawOnScreen() const;
};

}  // namespace game
