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

/// Particles that appear at once. For the build functions of prefabs.
struct ParticleBursts {
  struct Look {
    int Count;
    float Lifetime, Speed, Size;  // seconds, m/s, metres
    platform::Color Color;
    bool Glows = false;  // fire and sparks shrink and are added to what is behind them, smoke and dust spread
  };
  static Ref<ParticleSystem> Add(GameObject& object, const Look& look);     // to all sides
  static Ref<ParticleSystem> AddJet(GameObject& object, const Look& look);  // ahead
  /// The same as a steady plume, with as many each second. They rise, and stay behind when the object moves.
  static Ref<ParticleSystem> AddPlume(GameObject& object, const Look& look);
};

}  // namespace game
