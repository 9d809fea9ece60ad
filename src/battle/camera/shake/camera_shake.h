#pragma once

#include "framework/framework.h"

namespace game {

enum class ShakeImpulseState { FadingIn, FadingOut, Sustained, Inactive };

/// Smooth noise that fades in, holds and fades out.
struct ShakeImpulse {
  float Magnitude = 0, Roughness = 0;            // roughness: speed of the noise
  Vector3 PositionInfluence, RotationInfluence;  // how far the noise moves (metres) and turns (degrees) the object
  bool RemoveWhenInactive = true;
  float RoughnessScale = 1, MagnitudeScale = 1;
  float FadeOutTime = 0, FadeInTime = 0;  // seconds
  bool Sustain = false;                   // holds until StartFadeOut is called
  float Fade = 0;                         // 0 to 1
  float Tick = 0;                         // position along the noise
  Vector3 Noise;

  void Init(float magnitude, float roughness, float fadeInTime, float fadeOutTime);
  void InitSustained(float magnitude, float roughness);  // call StartFadeIn afterwards
  void StartFadeIn(float seconds);
  void StartFadeOut(float seconds);
  Vector3 Step();

  ShakeImpulseState State() const;
  bool IsFadingIn() const { return State() == ShakeImpulseState::FadingIn; }
  bool IsFadingOut() const { return State() == ShakeImpulseState::FadingOut; }
  bool IsShaking() const { return State() != ShakeImpulseState::Inactive; }
};
using ShakeImpulsePointer = std::shared_ptr<ShakeImpulse>;

/// Shakes its object around the position of the object's parent, but not into walls.
class ShakeDriver : public Behaviour {
 public:
  Vector3 DefaultPositionInfluence{0.15f, 0.15f, 0.15f}, DefaultRotationInfluence{1, 1, 1};
  FIELDS(Behaviour, DefaultPositionInfluence, DefaultRotationInfluence)
  Vector3 PositionOffset, RotationOffset;  // offsets in this frame, in metres and degrees

  struct Influences {
    Vector3 Position, Rotation;
  };
  ShakeImpulsePointer Shake(float magnitude, float roughness, float fadeInTime, float fadeOutTime,
                            const Influences& influences);
  ShakeImpulsePointer Shake(float magnitude, float roughness, float fadeInTime, float fadeOutTime) {
    return Shake(magnitude, roughness, fadeInTime, fadeOutTime, Defaults());
  }
  ShakeImpulsePointer StartShake(float magnitude, float roughness, float fadeInTime, const Influences& influences);
  ShakeImpulsePointer StartShake(float magnitude, float roughness, float fadeInTime) {
    return StartShake(magnitude, roughness, fadeInTime, Defaults());
  }
  void Add(ShakeImpulsePointer impulse) { impulses.push_back(std::move(impulse)); }
  std::vector<ShakeImpulsePointer> Impulses() const { return impulses; }

  void Update() override;

 private:
  Influences Defaults() const { return {DefaultPositionInfluence, DefaultRotationInfluence}; }
  ShakeImpulsePointer TakeImpulse();
  Vector3 ResolveOffset(const Vector3& offset) const;

  std::vector<ShakeImpulsePointer> impulses, pool;
};

}  // namespace game
