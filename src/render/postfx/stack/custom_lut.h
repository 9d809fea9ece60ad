#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Grades with a table that a designer has made.
class CustomLutFx : public EffectWithModel<CustomLutFxModel, PostFxCompositeEffect> {
 public:
  bool Active() const override;
  void Prepare(Material& material) override;
  void DrawOnScreen() const;
};

}  // namespace game
