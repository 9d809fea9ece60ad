#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Prevents a jet of particles from passing through obstacles: the nearer the obstacle, the shorter, smaller and
/// fainter the jet.
class ParticleReachScaler : public Behaviour {
 public:
  static constexpr float Reach = 10;  // metres; farther obstacles have no effect

  std::vector<Ref<ParticleSystem>> Systems;
  float Barrel = 0;  // length behind the muzzle in metres: if a wall hides this part, it hides the jet as well
  FIELDS(Behaviour, Systems, Barrel)
  Ref<ParticleSystem> RootSystem;
  bool IsInSight = false;  // whether the player looks through the sight of the gun with this jet

  void Awake() override { Init(); }
  void Init();
  void Play();
  void Update() override;              // updates the length, because obstacles can change while it plays
  void Stop() { RootSystem->Stop(); }  // existing particles continue
  std::vector<float> ComputeFactors() const;

 private:
  struct Base {
    float Size, Speed, Alpha;
  };
  std::vector<float> Adapt();
  /// Returns a low opacity if the player looks through the gun's sight along the jet. Otherwise, the particles in a row
  /// would hide everything else.
  float OpacityForCamera() const;
  static void ApplyFactor(ParticleSystem& system, float factor, float opacity, const Base& base);
  void ScaleParticles(ParticleSystem& system, float factor) const;
  std::vector<Base> bases;  // original values of each system, from its prefab
};

}  // namespace game
