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
  std::uint32_t RandomSeed = 0;  // constant during the particle's life

  Color32 GetCurrentColor(const Ref<ParticleSystem>& system) const { return StartColor; }
};

/// Values that replace the system's settings for a particle. Angles are in radians.
struct EmitParams {
  std::optional<Vector3> Position, Velocity;
  std::optional<float> StartLifetime, StartSize;
  std::optional<Vector3> Rotation3D, AngularVelocity3D, AxisOfRotation;
  std::optional<Color32> StartColor;
  std::optional<std::uint32_t> RandomSeed;
};

enum class SimulationSpace { Local, World, Custom };

struct ParticleColor {
  int Mode = 0;  // 0 the colour, 1 the gradient over one cycle, 4 a random colour of the gradient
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
  float Duration = 5;  // seconds of one cycle; bursts repeat in each cycle
  int MaxParticles = 1000;
  platform::SimulationSpace SimulationSpace = platform::SimulationSpace::Local;
  float StartLifetime = 5, StartSpeed = 5, StartSize = 1;
  ParticleColor StartColor;
  RECORD(Duration, MaxParticles, SimulationSpace, StartLifetime, StartSpeed, StartSize, StartColor)
};
struct ParticleEmission {
  bool Enabled = true;
  float RateOverTimeMultiplier = 10, RateOverDistanceMultiplier = 0;  // per second, per metre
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

/// Emits particles at its own position while it plays, by its rate and its bursts.
///
/// Its modules are plain members: to keep a module, keep a Ref to the system.
class ParticleSystem final : public Component {
 public:
  ParticleMain Main;
  ParticleEmission Emission;
  ParticleShape Shape;
  ParticleSizeOverLifetime SizeOverLifetime;
  ParticleCollision Collision;
  FIELDS(Component, Main, Emission, Shape, SizeOverLifetime, Collision)

  // The next three also apply to particle systems on child objects.
  void Play();
  void Stop();  // stops only the emission; existing particles live on
  void Clear();
  bool IsPlaying() const { return isPlaying; }

  void Emit(int count) { Emit({}, count); }
  void Emit(const EmitParams& params, int count);  // immediately; emits no more than MaxParticles allows
  int ParticleCount() const { return static_cast<int>(particles.size()); }
  int GetParticles(std::vector<Particle>& buffer) const;  // fills at most the size of the buffer
  void SetParticles(const std::vector<Particle>& buffer, int count);

 private:
  friend void MoveParticles();
  void Activated() override;
  void Deactivated() override;
  void Age(float seconds);
  void EmitOverTime(float seconds);
  Particle NewParticle(const EmitParams& params) const;

  std::vector<Particle> particles;
  bool isPlaying = false;
  float time = 0;  // seconds since the start of the cycle
  float due = 0;   // particles to emit; the fraction is kept for the next frame
  Vector3 lastPosition;
};

class ParticleSystemRenderer final : public Renderer {
 public:
  int RenderMode = 0;  // 1 means stretched
  float LengthScale = 2;
  FIELDS(Renderer, RenderMode, LengthScale)
};

struct ParticleCollisionEvent {
  Vector3 Intersection, Normal, Velocity;
};
/// Informs a behaviour when particles hit its object, or when particles of its object hit another one.
struct ParticleListener {
  virtual ~ParticleListener() = default;
  virtual void OnParticleCollision(const Ref<GameObject>& other) = 0;
};
/// Returns where particles of the system hit the object in this frame.
std::vector<ParticleCollisionEvent> GetCollisionEvents(const Ref<ParticleSystem>& system, const Ref<GameObject>& other);

}  // namespace platform
