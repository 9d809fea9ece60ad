/*
 * Moves the brightness of two lights along curves, forward after Play and backward after Stop, and
 * keeps the second light in front of nearby surfaces. Update works on the stored curve times, so a
 * Play during the dying down continues from the current brightness. The behaviour switches itself
 * off once both lights are out, and Play or Stop wakes it unless the quality settings forbid
 * lights.
 */
#include "fx/flash_light.h"

#include "platform/graphics/light.h"
#include "platform/graphics/particles.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(EffectQualitySettings);
REGISTER(FlashLightEffect);
REGISTER(ParticleFlashLightEffect);

void FlashLightEffect::Awake() {
  particles = GetComponent<ParticleSystem>();
  restLocalPosition = LightB->GetTransform()->LocalPosition();
  Stop();
}
void FlashLightEffect::Play() {
  LightB->GetTransform()->SetLocalPosition(restLocalPosition);
  particles->Play();
  rate = 1;
  SetEnabled(keepEnabled);
}
void FlashLightEffect::Stop() {
  // Stays enabled because Update has to run the curves back to 0 first.
  SetEnabled(keepEnabled);
  rate = -1;
  if (particles) particles->Stop();
}

static float Advance(const AnimationCurve& curve, float& time, float seconds) {
  const std::vector<Keyframe> keys = curve.Keys();
  // An empty curve pins the time to 0, and the inner maximum keeps the upper bound from falling
  // below the lower one, which std::clamp requires.
  time = std::clamp(time + seconds, 0.0f, keys.empty() ? 0.0f : std::max(keys.back().Time, 0.0f));
  return curve.Evaluate(time);
}
static bool Shine(Light& light, float intensity) {
  light.Intensity = intensity;
  light.SetEnabled(intensity > std::numeric_limits<float>::denorm_min());
  return light.Enabled();
}
void FlashLightEffect::Update() {
  const float seconds = rate * Time::DeltaTime();
  const bool first = Shine(*LightA, Advance(IntensityCurveA, timeA, seconds));
  const bool second = Shine(*LightB, Advance(IntensityCurveB, timeB, seconds));
  // Tested only when dying down, since a curve may start at 0. Both curves must be 0 at time 0, or
  // the behaviour keeps running.
  if (rate < 0 && !first && !second) SetEnabled(false);
}

void FlashLightEffect::FollowSurface() {
  const Transform& place = *GetTransform();
  const float reach = restLocalPosition.Z + LightReach;
  const Vector3 position = place.Position(), forward = place.Forward();
  RaycastHit hit;
  // Starts one unit behind the object, so a surface it already touches is still found.
  const bool isBlocked = Physics::Linecast(position - forward, position + forward * reach, hit, GameLayerMasks[1]);
  const float target = isBlocked ? Vector3::Distance(position, hit.Point) : reach;
  const float speed = isBlocked ? LightFollowSpeedBlocked : LightFollowSpeed;
  Vector3 local = LightB->GetTransform()->LocalPosition();
  // Covers a share of the remaining way: from 4.5 toward 2 at speed 4 and 0.02 seconds, 8% or 0.2.
  // The clamp prevents overshooting after a long frame.
  local.Z += (target - local.Z) * Mathf::Clamp01(Time::DeltaTime() * speed);
  LightB->GetTransform()->SetLocalPosition(local);
}

void FlashLightEffect::ApplyEffectQuality(const EffectQualitySettings& quality) {
  if (quality.LightsEnabled) return;
  // Nothing sets this back, so later calls of Play start only the particles.
  keepEnabled = false;
  LightB->SetEnabled(false);
  LightA->SetEnabled(false);
  SetEnabled(false);
}

void ParticleFlashLightEffect::ApplyEffectQuality(const EffectQualitySettings& quality) {
  FlashLightEffect::ApplyEffectQuality(quality);
  for (std::size_t i = 0; i < ExtraParticles.size(); ++i) {
    ExtraParticles[i]->Main.MaxParticles = quality.ParticleLimitsA[i];
  }
}
void ParticleFlashLightEffect::AddCollisionLayer(int layer) {
  for (std::size_t i : {1, 2}) {
    int& mask = ExtraParticles[i]->Collision.CollidesWith;
    mask = BitMask::Set(mask, layer);
  }
}

}  // namespace game
