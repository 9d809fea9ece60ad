#pragma once

#include "framework/framework.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class ParticleSystem;
}

namespace game {

/// Particles that cover the width of their rectangle.
class UiParticleEffect : public UIBehaviour {
 public:
  Ref<ParticleSystem> Particles;
  FIELDS(UIBehaviour, Particles)
  void Play();
  void Stop();
  void FitToWidth();
  void Start() override;
  void OnRectTransformDimensionsChange() override { FitToWidth(); }
};

}  // namespace game
