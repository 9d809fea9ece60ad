#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Keeps a forward jet of particles from passing through what stands before it: the nearer that is, the shorter,
/// smaller and fainter the jet.
class ParticleReachScaler : public Behaviour {
 public:
  static constexpr float Reach = 10;  // metres; what is farther away does not matter

  std::vector<Ref<ParticleSystem>> Systems;
  float Barrel = 0;  // metres behind it: what a wall hides of that, hides the jet as well
  FIELDS(Behaviour, Systems, Barrel)
  Ref<ParticleSystem> RootSystem;

  void Awake() override { Init(); }
  void Init();
  void Play();
  void Update() override;              // its obstacle changes while it plays
  void Stop() { RootSystem->Stop(); }  // what flies goes on
  std::vector<float> ComputeFactors() const;

 private:
  struct Base {
    float Size, Speed, Alpha;
  };
  std::vector<float> Adapt();
  /// Low for a camera on the jet's axis, as in the sight: it sees all particles one behind the other, and nothing else.
  float OpacityForCamera() const;
  static void ApplyFactor(ParticleSystem& system, float factor, float opacity, const Base& base);
  void ScaleParticles(ParticleSystem& system, float factor) const;
  std::vector<Base> bases;  // of each system, as its prefab has it
};

}  // namespace game
