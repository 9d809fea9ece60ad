/*
 * Ages, moves and emits particles, and passes on their collisions. Active systems stand in a list
 * that MoveParticles walks with the frame's time step: existing particles age first, then playing
 * systems emit by time, distance and bursts. All emission goes through Emit, which has NewParticle
 * build each particle from the shape, the settings and the overrides. HitWithParticles stores a
 * hit before it informs listeners, so that they can call GetCollisionEvents from their callback.
 */
#include "platform/graphics/particles.h"

#include <algorithm>

#include "platform/core/game_object.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/frame_steps.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/testing.h"

namespace platform {
namespace {

PerRun<std::vector<ParticleSystem*>> activeSystems;
PerRun<std::vector<EmittedParticle>> emitted;
PerRun<std::uint32_t> lastNumber;

/// Returns evenly distributed seeds without repetition. Does not use the game's random sequence.
std::uint32_t NewSeed() { return ++*lastNumber * 2654435769u; }

// Drops the low 8 bits, because a float holds the other 24 exactly. The result is at least 0 and
// always below 1: 0x80000000 gives 0.5.
float UnitValue(std::uint32_t seed) { return static_cast<float>(seed >> 8) * 0x1p-24f; }

/// Where a particle starts, and its direction.
struct Start {
  Vector3 Place, Direction = Vector3::Forward;
};

/// Random numbers from 0 to 1 that are fixed for each particle.
struct Chances {
  std::uint32_t Seed;
  // Advances the state, then mixes its high bits into the low ones. Equal seeds give equal
  // sequences, so reordering the calls changes where a particle with a given seed starts.
  float Next() {
    Seed = Seed * 747796405u + 2891336453u;
    return UnitValue((Seed ^ Seed >> 16) * 2654435769u);
  }
};

/// Returns a random direction, evenly distributed over the directions around +z whose z is at least `lowestZ`.
Vector3 DirectionWithin(float lowestZ, Chances& chances) {
  // An even choice of z is an even choice of direction, because the area of a band on a sphere
  // depends only on its height. -1 covers the whole sphere, 0 the half around +z.
  float z = Mathf::Lerp(lowestZ, 1, chances.Next()), angle = 2 * Mathf::Pi * chances.Next();
  // Rounding can make 1 - z * z slightly negative, and the root would then be NaN.
  float aside = std::sqrt(std::max(1 - z * z, 0.0f));
  return {aside * std::cos(angle), aside * std::sin(angle), z};
}

/// Returns a random point on the mesh, with the surface normal as its direction.
Start StartOn(const Mesh& mesh, Chances& chances) {
  const MeshData& data = mesh.Data();
  // Only the first sub-mesh with at least one whole triangle is used. Without one, particles start
  // at the origin and fly forward.
  auto part = std::find_if(data.SubMeshes.begin(), data.SubMeshes.end(),
                           [](auto& each) { return each.Topology == Topology::Triangles && each.Indices.size() >= 3; });
  if (part == data.SubMeshes.end()) return {};
  std::size_t count = part->Indices.size() / 3;
  // Each triangle is equally likely, whatever its size. The product can round up to count, hence
  // the limit to the last triangle.
  auto first = 3 * std::min(static_cast<std::size_t>(chances.Next() * static_cast<float>(count)), count - 1);
  auto corner = [&](std::size_t i) { return data.Vertices[static_cast<std::size_t>(part->Indices[first + i])]; };
  Vector3 a = corner(0), ab = corner(1) - a, ac = corner(2) - a;
  float u = chances.Next(), v = chances.Next();
  // Folds the far half of the parallelogram back onto the triangle: 0.8 and 0.6 become 0.2 and
  // 0.4.
  if (u + v > 1) u = 1 - u, v = 1 - v;
  return {a + ab * u + ac * v, Vector3::Cross(ab, ac).Normalized()};
}

// The result is in the system's local space and depends only on the shape and the seed. A disabled
// shape or a missing mesh gives the origin and the forward direction.
Start StartOf(const ParticleShape& shape, std::uint32_t seed) {
  enum { Sphere, SphereShell, Hemisphere, HemisphereShell, MeshSurface = 6, MeshRendererSurface = 13 };
  constexpr float coneAngle = 25 * Mathf::Deg2Rad;
  if (!shape.Enabled) return {};
  Chances chances{seed};
  switch (shape.Type) {
    case Sphere:
    case SphereShell:
      return {{}, DirectionWithin(-1, chances)};
    case Hemisphere:
    case HemisphereShell:
      return {{}, DirectionWithin(0, chances)};
    case MeshSurface:
      return shape.Mesh ? StartOn(*shape.Mesh, chances) : Start();
    case MeshRendererSurface: {
      auto filter = shape.MeshRenderer ? shape.MeshRenderer->GetComponent<MeshFilter>() : Ref<MeshFilter>();
      return filter && filter->SharedMesh() ? StartOn(*filter->SharedMesh(), chances) : Start();
    }
    default:
      // All other types, including the default 4, act as a cone: z is at least cos 25°, about
      // 0.906.
      return {{}, DirectionWithin(std::cos(coneAngle), chances)};
  }
}

}  // namespace

std::vector<EmittedParticle>& EmittedParticles() { return emitted; }

void MoveParticles() {
  for (ParticleSystem* system : *activeSystems) {
    // Ageing comes before emission, so particles emitted here do not lose a frame of their
    // lifetime at once.
    system->Age(Time::DeltaTime());
    if (system->isPlaying) system->EmitOverTime(Time::DeltaTime());
  }
}

void ParticleSystem::Activated() {
  activeSystems->push_back(this);
  // Otherwise the way from an earlier position would count for the emission over distance.
  lastPosition = GetTransform()->Position();
}

void ParticleSystem::Deactivated() {
  std::erase(*activeSystems, this);
  isPlaying = false;
  particles.clear();
}

void ParticleSystem::Play() {
  for (auto& system : GetComponentsInChildren<ParticleSystem>()) {
    // A system that already plays keeps its place in the cycle; only stopped ones start again from
    // 0.
    if (std::exchange(system->isPlaying, true)) continue;
    system->time = 0;
    system->due = 0;
    system->lastPosition = system->GetTransform()->Position();
  }
}
void ParticleSystem::Stop() {
  for (auto& system : GetComponentsInChildren<ParticleSystem>()) system->isPlaying = false;
}
void ParticleSystem::Clear() {
  for (auto& system : GetComponentsInChildren<ParticleSystem>()) system->particles.clear();
}

void ParticleSystem::Age(float seconds) {
  for (Particle& particle : particles) {
    particle.RemainingLifetime -= seconds;
    particle.Position += particle.Velocity * seconds;
    particle.Rotation3D += particle.AngularVelocity3D * seconds;
  }
  // The negated comparison also removes particles whose lifetime is NaN.
  std::erase_if(particles, [](const Particle& particle) { return !(particle.RemainingLifetime > 0); });
}

void ParticleSystem::EmitOverTime(float seconds) {
  Vector3 position = GetTransform()->Position();
  // Updates lastPosition before the early return below, so a way covered while emission is
  // disabled is not made up for later.
  float way = Vector3::Distance(position, std::exchange(lastPosition, position));
  float from = time, to = time + seconds;
  time = Main.Duration > 0 ? std::fmod(to, Main.Duration) : to;
  if (!Emission.Enabled) return;

  // At a rate of 10, a step of 0.25 s adds 2.5: two particles are emitted now and 0.5 is kept.
  due += Emission.RateOverTimeMultiplier * seconds + Emission.RateOverDistanceMultiplier * way;
  if (due >= 1) {
    float whole = std::floor(due);
    due -= whole;
    // The limit is applied before the conversion, because a huge float does not fit an int.
    Emit(static_cast<int>(std::min(whole, static_cast<float>(Main.MaxParticles))));
  }
  for (const ParticleBurst& burst : Emission.Bursts) {
    // The step covers from up to, but not including, to, so a burst on the border of two frames
    // fires once. With a duration of 5, a step from 4.75 to 5.25 fires bursts at 4.75 or later
    // and, for the next cycle, those before 0.25.
    bool isNextRound = Main.Duration > 0 && burst.Time < to - Main.Duration;
    bool isNow = isNextRound || (burst.Time >= from && burst.Time < to);
    if (!isNow) continue;
    // Both limits are included: 2 and 4 give a spread of 3, which adds 0, 1 or 2 to the minimum. A
    // maximum below the minimum counts as equal to it.
    int spread = std::max(burst.MaxCount - burst.MinCount, 0) + 1;
    Emit(burst.MinCount + static_cast<int>(UnitValue(NewSeed()) * static_cast<float>(spread)));
  }
}

Particle ParticleSystem::NewParticle(const EmitParams& params) const {
  bool isLocal = Main.SimulationSpace == SimulationSpace::Local;
  auto place = GetTransform();
  Particle particle;
  // NewSeed runs even if the caller gives a seed, so the sequence advances with each particle.
  particle.RandomSeed = params.RandomSeed.value_or(NewSeed());
  Start start = StartOf(Shape, particle.RandomSeed);
  // Custom space is treated like World. Only the shape's start is transformed; a position or
  // velocity from params is used as given.
  if (!isLocal) start = {place->TransformPoint(start.Place), place->TransformDirection(start.Direction)};
  particle.Position = params.Position.value_or(start.Place);
  particle.Velocity = params.Velocity.value_or(start.Direction * Main.StartSpeed);
  particle.StartLifetime = particle.RemainingLifetime = params.StartLifetime.value_or(Main.StartLifetime);
  particle.StartSize = params.StartSize.value_or(Main.StartSize);
  // Params are in radians, particles in degrees.
  particle.Rotation3D = params.Rotation3D.value_or(Vector3::Zero) * Mathf::Rad2Deg;
  particle.AngularVelocity3D = params.AngularVelocity3D.value_or(Vector3::Zero) * Mathf::Rad2Deg;
  particle.AxisOfRotation = params.AxisOfRotation.value_or(Vector3::Up);

  const ParticleColor& color = Main.StartColor;
  if (params.StartColor) {
    particle.StartColor = *params.StartColor;
  } else if (color.Mode == 4) {
    // Taken from the particle's own seed, so a given seed always picks the same place in the
    // gradient.
    particle.StartColor = Color32(color.Gradient.Evaluate(UnitValue(particle.RandomSeed)));
  } else {
    bool changes = color.Mode == 1 && Main.Duration > 0;
    particle.StartColor = Color32(changes ? color.Gradient.Evaluate(time / Main.Duration) : color.Color);
  }
  return particle;
}

void ParticleSystem::Emit(const EmitParams& params, int count) {
  // The limit is checked again for each particle. A count of zero or less emits nothing.
  for (int i = 0; i < count && ParticleCount() < Main.MaxParticles; ++i) {
    particles.push_back(NewParticle(params));
    // The log receives a copy of the particle at its birth; later movement does not change it.
    if (DrawLog::Recording) emitted->push_back({this, particles.back()});
  }
}

int ParticleSystem::GetParticles(std::vector<Particle>& buffer) const {
  // The buffer is never resized, and entries after the returned count keep their old values.
  std::size_t count = std::min(buffer.size(), particles.size());
  std::copy_n(particles.begin(), count, buffer.begin());
  return static_cast<int>(count);
}

void ParticleSystem::SetParticles(const std::vector<Particle>& buffer, int count) {
  // A negative count is raised to 0 before the conversion, where it would become a huge size. All
  // existing particles are replaced.
  auto size = std::min(buffer.size(), static_cast<std::size_t>(std::max(count, 0)));
  particles.assign(buffer.begin(), buffer.begin() + static_cast<std::ptrdiff_t>(size));
}

namespace {

struct ParticleHit {
  Ref<ParticleSystem> System;
  Ref<GameObject> Other;
  std::vector<ParticleCollisionEvent> Events;
  int Frame;
};
PerRun<std::vector<ParticleHit>> hits;

void TellOfHit(const Ref<GameObject>& object, const Ref<GameObject>& other) {
  // Checked just before each object's listeners run, so an object that the first callbacks
  // deactivate is no longer informed.
  if (!object->ActiveInHierarchy()) return;
  for (auto& listener : object->GetComponents<ParticleListener>()) listener->OnParticleCollision(other);
}

}  // namespace

void HitWithParticles(const Ref<ParticleSystem>& system, const Ref<GameObject>& other,
                      std::vector<ParticleCollisionEvent> events) {
  // Old hits are dropped only when a new one arrives, which is why GetCollisionEvents compares the
  // frame as well.
  std::erase_if(*hits, [](auto& hit) { return hit.Frame != Time::FrameCount(); });
  hits->push_back({system, other, std::move(events), Time::FrameCount()});
  TellOfHit(system->GetGameObject(), other);
  TellOfHit(other, system->GetGameObject());
}

std::vector<ParticleCollisionEvent> GetCollisionEvents(const Ref<ParticleSystem>& system,
                                                       const Ref<GameObject>& other) {
  std::vector<ParticleCollisionEvent> events;
  for (auto& hit : *hits) {
    if (hit.System == system && hit.Other == other && hit.Frame == Time::FrameCount()) {
      // Several hits of the same pair in one frame are joined in the order of their arrival.
      events.insert(events.end(), hit.Events.begin(), hit.Events.end());
    }
  }
  return events;
}

}  // namespace platform
