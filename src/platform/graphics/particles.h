#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "platform/core/component.h"
#include "platform/core/curves.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/renderer.h"

namespace platform {

class ParticleSystem;

/// Angles are in degrees.
struct Particle {
  Vector3 Position, Velocity;
  float StartLifetime = 0, RemainingLifetime = 0;
  float StartSize = 0;
  Vector3 Rotation3D, AngularVelocity3D;
  Vector3 AxisOfRotation;
  Color32 StartColor;
  std::uint32_t RandomSeed = 0;  // names the particle for its life

  Color32 GetCurrentColor(const ParticleSystem& system) const;
};

/// What differs from the system's own settings. Angles are in radians.
struct EmitParams {
  std::optional<Vector3> Position, Velocity;
  std::optional<float> StartLifetime, StartSize;
  std::optional<Vector3> Rotation3D, AngularVelocity3D, AxisOfRotation;
  std::optional<Color32> StartColor;
  std::optional<std::uint32_t> RandomSeed;
};

enum class SimulationSpace { Local, World, Custom };

struct ParticleColor {
  int Mode = 0;  // 4: a random colour of the gradient
  platform::Color Color = platform::Color::White;
  platform::Gradient Gradient;
  RECORD(Mode, Color, Gradient)
};
struct ParticleBurst {
  float Time = 0;
  int MinCount = 0, MaxCount = 0;
  RECORD(Time, MinCount, MaxCount)
};

struct ParticleMain {
  float Duration = 5;  // of one round; bursts come again in each
  int MaxParticles = 1000;
  platform::SimulationSpace SimulationSpace = platform::SimulationSpace::Local;
  float StartLifetime = 5, StartSpeed = 5, StartSize = 1;
  ParticleColor StartColor;
  RECORD(Duration, MaxParticles, SimulationSpace, StartLifetime, StartSpeed, StartSize, StartColor)
};
struct ParticleEmission {
  bool Enabled = true;
  float RateOverTimeMultiplier = 10, RateOverDistanceMultiplier = 0;
  std::vector<ParticleBurst> Bursts;
  RECORD(Enabled, RateOverTimeMultiplier, RateOverDistanceMultiplier, Bursts)
};
struct ParticleShape {
  bool Enabled = true;
  int Type = 4;
  Ref<platform::Mesh> Mesh;
  Ref<platform::MeshRenderer> MeshRenderer;
  RECORD(Enabled, Type, Mesh, MeshRenderer)
};
struct ParticleSizeOverLifetime {
  AnimationCurve Curve;
  float Multiplier = 1;
  RECORD(Curve, Multiplier)
};
struct ParticleCollision {
  int CollidesWith = -1;
  RECORD(CollidesWith)
};

/// Small things that appear, fly on and vanish. It emits by its rate and bursts at its own place.
///
/// Its parts are plain members: whoever keeps a part keeps a Ref to the system.
class ParticleSystem final : public Component {
 public:
  ParticleMain Main;
  ParticleEmission Emission;
  ParticleShape Shape;
  ParticleSizeOverLifetime SizeOverLifetime;
  ParticleCollision Collision;
  FIELDS(Component, Main, Emission, Shape, SizeOverLifetime, Collision)

  // With all systems below.
  void Play();
  void Stop();  // ends emission only
  void Clear();
  bool IsPlaying() const { return isPlaying; }

  void Emit(int count) { Emit({}, count); }
  void Emit(const EmitParams& params, int count);  // at once; drops what exceeds MaxParticles
  int ParticleCount() const { return static_cast<int>(particles.size()); }
  int GetParticles(std::vector<Particle>& buffer) const;  // fills as many as the buffer holds
  void SetParticles(const std::vector<Particle>& buffer, int count);

  void Advance(float seconds);  // emits, ages and moves; called by the frame

 private:
  void Activated() override;
  void Deactivated() override;
  void EmitOverTime(float seconds);
  template <class F>
  void WithChildren(const F& act);

  std::vector<Particle> particles;
  bool isPlaying = false;
  float time = 0, due = 0;  // since Play; parts of particles not emitted yet
  Vector3 lastPosition;
};

class ParticleSystemRenderer final : public Renderer {
 public:
  int RenderMode = 0;  // 1 stretched
  float LengthScale = 2;
  FIELDS(Renderer, RenderMode, LengthScale)
};

struct ParticleCollisionEvent {
  Vector3 Intersection, Normal, Velocity;
};
/// Hears of particles that hit its object, or that its own system sent.
struct ParticleListener {
  virtual ~ParticleListener() = default;
  virtual void OnParticleCollision(const Ref<GameObject>& other) = 0;
};
/// Where particles of the system hit the object in this frame.
std::vector<ParticleCollisionEvent> GetCollisionEvents(const Ref<ParticleSystem>& system, const Ref<GameObject>& other);

}  // namespace platform
