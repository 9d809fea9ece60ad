/*
 * Adds up short-lived noise impulses and applies the sum as a local offset to an object, whose
 * parent marks the resting place. In each frame, Update advances the active impulses, moves
 * finished ones to a pool for reuse and sets the pose. Each impulse controls its own strength
 * through Fade, while a ray against the ground layer shortens the shift in position.
 */
#include "battle/camera/shake/camera_shake.h"

#include "battle/vehicle/safe_physics.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(ShakeDriver);

// The assignment also resets the members not listed here, which matters for pooled impulses.
// Callers must therefore set the influences afterwards.
void ShakeImpulse::Init(float magnitude, float roughness, float fadeInTime, float fadeOutTime) {
  constexpr float shortest = 1e-3f;  // an impulse with a fade-in but without a fade-out would never end
  *this = {.Magnitude = magnitude,
           .Roughness = roughness,
           .FadeOutTime = fadeInTime > 0 ? std::max(fadeOutTime, shortest) : fadeOutTime,
           .FadeInTime = fadeInTime,
           .Sustain = fadeInTime > 0,
           .Fade = fadeInTime > 0 ? 0.0f : 1.0f,
           .Tick = static_cast<float>(Random::Range(-100, 100))};
}
// Fade and FadeInTime are both 0 now, so the impulse counts as Sustained but gives no offset until
// StartFadeIn is called.
void ShakeImpulse::InitSustained(float magnitude, float roughness) {
  Init(magnitude, roughness, 0, 0);
  Sustain = true;
  Fade = 0;
}

void ShakeImpulse::StartFadeIn(float seconds) {
  if (seconds == 0) Fade = 1;
  FadeInTime = seconds;
  // With a FadeOutTime of 0, Step does not end the hold by itself. Fade keeps its value, so an
  // impulse that was fading out rises from there.
  FadeOutTime = 0;
  Sustain = true;
}
void ShakeImpulse::StartFadeOut(float seconds) {
  if (seconds == 0) Fade = 0;
  FadeOutTime = seconds;
  FadeInTime = 0;
  Sustain = false;
}

Vector3 ShakeImpulse::Step() {
  float seconds = Time::DeltaTime();
  // Subtracting 0.5 centres the noise on zero, so it pushes both ways.
  Noise = Vector3(Mathf::PerlinNoise(Tick, 0), Mathf::PerlinNoise(0, Tick), Mathf::PerlinNoise(Tick, Tick)) -
          Vector3::One * 0.5f;
  if (FadeInTime > 0 && Sustain) {
    if (Fade < 1) {
      Fade += seconds / FadeInTime;
    } else if (FadeOutTime > 0) {
      // The fade-out begins in this same step, without a hold at full strength.
      Sustain = false;
    }
  }
  if (!Sustain) Fade = FadeOutTime > 0 ? std::max(Fade - seconds / FadeOutTime, 0.0f) : 0;
  // The noise also slows down as the impulse fades out.
  Tick += seconds * Roughness * RoughnessScale * (Sustain ? 1 : Fade);
  return Noise * (Magnitude * MagnitudeScale * Fade);
}

ShakeImpulseState ShakeImpulse::State() const {
  using enum ShakeImpulseState;
  if (Fade < 1 && Sustain && FadeInTime > 0) return FadingIn;
  if (!Sustain && Fade > 0) return FadingOut;
  return Fade > 0 || Sustain ? Sustained : Inactive;
}

ShakeImpulsePointer ShakeDriver::TakeImpulse() {
  if (pool.empty()) return std::make_shared<ShakeImpulse>();
  ShakeImpulsePointer impulse = std::move(pool.back());
  pool.pop_back();
  return impulse;
}

// The returned impulse can go back to the pool when it ends, and a later shake can then reuse it.
ShakeImpulsePointer ShakeDriver::Shake(float magnitude, float roughness, float fadeInTime, float fadeOutTime,
                                       const Influences& influences) {
  ShakeImpulsePointer impulse = TakeImpulse();
  impulse->Init(magnitude, roughness, fadeInTime, fadeOutTime);
  impulse->PositionInfluence = influences.Position;
  impulse->RotationInfluence = influences.Rotation;
  Add(impulse);
  return impulse;
}
ShakeImpulsePointer ShakeDriver::StartShake(float magnitude, float roughness, float fadeInTime,
                                            const Influences& influences) {
  ShakeImpulsePointer impulse = TakeImpulse();
  impulse->InitSustained(magnitude, roughness);
  impulse->PositionInfluence = influences.Position;
  impulse->RotationInfluence = influences.Rotation;
  impulse->StartFadeIn(fadeInTime);
  Add(impulse);
  return impulse;
}

void ShakeDriver::Update() {
  constexpr std::size_t poolSize = 100;
  PositionOffset = RotationOffset = {};
  std::erase_if(impulses, [&](const ShakeImpulsePointer& impulse) {
    // Takes two steps in each frame, so the impulse fades twice as fast as its settings say.
    if (impulse->IsShaking()) {
      PositionOffset += Vector3::Scale(impulse->Step(), impulse->PositionInfluence);
      RotationOffset += Vector3::Scale(impulse->Step(), impulse->RotationInfluence);
      return false;
    }
    // Such an impulse stays in the list, so it can be started again.
    if (!impulse->RemoveWhenInactive) return false;
    if (pool.size() < poolSize) pool.push_back(impulse);
    return true;
  });
  Transform& place = *GetTransform();
  PhysicsUtil::SetLocalPositionSafe(place, ResolveOffset(PositionOffset));
  PhysicsUtil::SetLocalEulerAnglesSafe(place, RotationOffset);
}

Vector3 ShakeDriver::ResolveOffset(const Vector3& offset) const {
  constexpr float clearance = 0.5f;
  if (impulses.empty()) return {};
  Ref<Transform> rest = GetTransform()->Parent();
  Vector3 origin = rest->Position(), way = rest->TransformPoint(offset) - origin;
  // A length near zero has no direction for the ray.
  if (way.Magnitude() <= vectors::ShortestLength) return {};
  RaycastHit hit;
  if (!Physics::Raycast(origin, way.Normalized(), hit, way.Magnitude() + clearance, LayerMasks::Ground)) return offset;
  Vector3 toWall = hit.Point - origin;
  // Stops 0.5 m before the wall, but not behind the origin. With a shift of 0.3 m, the ray is 0.8
  // m long: a wall at 0.7 m allows 0.2 m, and one at 0.4 m allows none.
  return rest->InverseTransformPoint(hit.Point - toWall.Normalized() * std::min(toWall.Magnitude(), clearance));
}

}  // namespace game
