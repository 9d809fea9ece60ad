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

  Color32 GetCurrentColor(const Ref<ParticleSystem>& system) const { return StartColor; }
};

/// What a particle gets in place of the system's own settings. Angles are in radians.
struct EmitParams {
  std::optional<Vector3> Position, Velocity;
  std::optional<float> StartLifetime, StartSize;
  std::optional<Vector3> Rotation3D, AngularVelocity3D, AxisOfRotation;
  std::optional<Color32> StartColor;
  std::optional<std::uint32_t> RandomSeed;
};

enum class SimulationSpace { Local, World, Custom };

struct ParticleColor {
  int Mode = 0;  // 0 the colour, 1 the gradient over a round, 4 a random colour of the gradient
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

/// Small things that appear, fly on and vanish. While it plays it emits by its rate and bursts, at its own place.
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

  // These three mean the systems below as well.
  void Play();
  void Stop();  // ends emission only
  void Clear();
  bool IsPlaying() const { return isPlaying; }

  void Emit(int count) { Emit({}, count); }
  void Emit(const EmitParams& params, int count);  // at once; drops what exceeds MaxParticles
  int ParticleCount() const { return static_cast<int>(particles.size()); }
  int GetParticles(std::vector<Particle>& buffer) const;  // as many as the buffer has room for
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
  float time = 0;  // in the present round
  float due = 0;   // part of the next particle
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
