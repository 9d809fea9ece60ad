#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Effects that are used again begin anew.
class ParticleReplay : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnEnable() override;
};

/// Particles that all appear at once. For the build functions of prefabs.
struct ParticleBursts {
  struct Look {
    int Count;
    float Lifetime, Speed, Size;  // seconds, m/s, metres
    platform::Color Color;
  };
  static Ref<ParticleSystem> Add(GameObject& object, const Look& look);
};

}  // namespace game
