#pragma once

#include "framework/framework.h"
#include "platform/ui/graphic.h"

namespace platform {
class ParticleSystem;
}

namespace game {

/// Draws the particles of a particle system on the canvas, as small squares that fade. One metre is one canvas unit.
class ParticleGraphic final : public Graphic {
 public:
  Ref<ParticleSystem> Particles;
  FIELDS(Graphic, Particles)

  void Update() override;
  void OnPopulateMesh(VertexHelper& mesh) override;

 private:
  bool isEmpty = true;
};

}  // namespace game
