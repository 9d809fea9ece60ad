/*
 * Shortens a jet of particles in front of obstacles. ComputeFactors casts rays along the jet and
 * gives each system a factor from 0 to 1, which Adapt turns into start size, speed and alpha, on
 * Play and on each Update while the root system plays. The results are derived from the bases that
 * Init records, so repeated calls don't add up. Systems must keep its order and length after Init,
 * since both lists share their indices.
 */
#include "fx/particles/particle_reach.h"

#include "platform/graphics/camera.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(ParticleReachScaler);

// Must run while the systems still have their unscaled values. After Adapt, it would record
// reduced ones as the bases.
void ParticleReachScaler::Init() {
  RootSystem = GetComponent<ParticleSystem>();
  bases.clear();
  for (const Ref<ParticleSystem>& system : Systems) {
    bases.push_back({system->Main.StartSize, system->Main.StartSpeed, system->Main.StartColor.Color.A});
  }
}

std::vector<float> ParticleReachScaler::ComputeFactors() const {
  const Vector3 origin = GetTransform()->Position();
  const Vector3 forward = GetTransform()->Forward();
  RaycastHit hit;
  float reach = Mathf::Infinity;
  // The first ray covers the barrel up to the muzzle; a hit there sets the reach to 0, and thus
  // the factors. The second looks ahead from the muzzle. Without a hit, the reach stays infinite
  // and the factors are clamped to 1.
  if (Physics::Raycast(origin - forward * Barrel, forward, hit, Barrel, LayerMasks::Surfaces)) {
    reach = 0;
  } else if (Physics::Raycast(origin, forward, hit, Reach, LayerMasks::SurfacesAndShapes)) {
    reach = hit.Distance;
  }
  std::vector<float> factors;
  for (std::size_t i = 0; i < Systems.size(); ++i) {
    constexpr int stretched = 1;
    const Ref<ParticleSystem>& system = Systems[i];
    // Uses the original speed, because the last play may have reduced the current speed.
    const float travel = system->Main.StartLifetime * bases[i].Speed;
    float halfSize = bases[i].Size * 0.5f;
    Ref<ParticleSystemRenderer> look = system->GetComponent<ParticleSystemRenderer>();
    if (look && look->RenderMode == stretched) halfSize *= std::fabs(look->LengthScale);
    const float distance = Vector3::Distance(origin, system->GetTransform()->Position());
    // With a lifetime of 0.5 s, speed 10 and size 2, the jet needs 5 + 1 = 6 m. An obstacle 3 m
    // from a system at the muzzle gives 3 / 6 = 0.5.
    factors.push_back(Mathf::Clamp01((reach - distance) / (travel + halfSize)));
  }
  return factors;
}

std::vector<float> ParticleReachScaler::Adapt() {
  std::vector<float> factors = ComputeFactors();
  const float opacity = OpacityForCamera();
  for (std::size_t i = 0; i < Systems.size(); ++i) ApplyFactor(*Systems[i], factors[i], opacity, bases[i]);
  return factors;
}

float ParticleReachScaler::OpacityForCamera() const {
  constexpr float wide = 1.5f, least = 0.06f;  // metres from the jet's axis; opacity on the axis
  const Ref<Camera> camera = Camera::Main();
  if (!IsInSight || !camera) return 1;
  const Vector3 way = camera->GetTransform()->Position() - GetTransform()->Position();
  // Forward has length 1, so the length of the cross product is the camera's distance from the
  // axis. At 0.75 m, the opacity is 0.06 + 0.94 * 0.5 = 0.53.
  const Vector3 aside = Vector3::Cross(way, GetTransform()->Forward());
  return Mathf::Lerp(least, 1, aside.Magnitude() / wide);
}

void ParticleReachScaler::Update() {
  if (RootSystem->IsPlaying()) Adapt();
}

void ParticleReachScaler::Play() {
  // Comes before Play so that new particles start with the reduced values. Particles that exist
  // right after the start are then pulled in by the same factors.
  const std::vector<float> factors = Adapt();
  RootSystem->Play();
  for (std::size_t i = 0; i < Systems.size(); ++i) ScaleParticles(*Systems[i], factors[i]);
}

void ParticleReachScaler::ApplyFactor(ParticleSystem& system, float factor, float opacity, const Base& base) {
  // Factor 0.5 gives 75% of the size, 50% of the speed and 25% of the alpha. At 0 the size is
  // still half, but the alpha of 0 hides the particles.
  system.Main.StartSize = (factor + 1) * base.Size * 0.5f;
  system.Main.StartSpeed = factor * base.Speed;
  system.Main.StartColor.Color.A = base.Alpha * factor * factor * opacity;
}

void ParticleReachScaler::ScaleParticles(ParticleSystem& system, float factor) const {
  std::vector<Particle> particles(static_cast<std::size_t>(system.ParticleCount()));
  const int count = system.GetParticles(particles);
  const bool isLocal = system.Main.SimulationSpace == SimulationSpace::Local;
  const Vector3 origin = isLocal ? Vector3() : GetTransform()->Position();
  for (Particle& particle : particles) particle.Position = origin + (particle.Position - origin) * factor;
  system.SetParticles(particles, count);
}

}  // namespace game
