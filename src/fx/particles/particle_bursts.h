#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Restarts the particles of effects that are reused.
class ParticleReplay : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnEnable() override;
};

/// Creates particles that are all emitted at once. For the build functions of prefabs.
struct ParticleBursts {
  struct Look {
    int Count;
    float Lifetime, Speed, Size;  // seconds, m/s, metres
    platform::Color Color;
    bool Glows = false;  // fire and sparks: they shrink and are added to the background; smoke and dust grow
  };
  static Ref<ParticleSystem> Add(GameObject& object, const Look& look);     // in all directions
  static Ref<ParticleSystem> AddJet(GameObject& object, const Look& look);  // forwards
  /// A continuous plume with `Count` particles per second. They rise, and do not follow the object.
  static Ref<ParticleSystem> AddPlume(GameObject& object, const Look& look);
};

}  // namespace game
