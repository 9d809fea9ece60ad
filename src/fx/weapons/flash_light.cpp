/*
 * Shows lights and particles at the muzzle while a weapon fires. The system creates one effect for
 * each weapon, applies the graphics options to it, and then calls Play and Stop as the firing
 * state comes and goes. These two mainly set the sign of Rate; Update moves both lights along
 * their intensity curves in that direction and disables the component once they are dark.
 * LateUpdate slides the second light towards the surface ahead.
 */
#include "fx/weapons/flash_light.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/trigger_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/options/game_settings.h"
#include "platform/physics/physics.h"
#include "render/decals/render_queue.h"
#include "services/math/game_layers.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(EffectQualitySettings);
REGISTER(FlashLightEffect);
REGISTER(ParticleFlashLightEffect);
REGISTER(FlashLightEffectWithParticlesB);
REGISTER(FlashLightEffectHolder);

void EffectQualitySettings::TakeOptions() {
  const auto& options = *GameSettings::Instance;
  // Without settings the defaults stay: lights on and 1000 particles for each system.
  if (!options) return;
  LightsEnabled = options->SimpleLighting != 1;
  const int level = std::clamp(options->ParticleQuality, 0, ParticleLevels - 1);
  // Multiplies before dividing, because (level + 1) / 6 alone would be 0 in integers for levels
  // below 5. Level 0 gives 1000 * 1 / 6 = 166, level 2 gives 500 and level 5 gives 1000.
  ParticleLimitsA.fill(MaxParticles * (level + 1) / ParticleLevels);
  ParticleLimitsB = ParticleLimitsA;
}

void FlashLightEffect::Awake() {
  Particles = GetComponent<ParticleSystem>();
  LightExtraA = LightA->GetComponent<EffectCompanion>();
  LightExtraB = LightB->GetComponent<EffectCompanion>();
  // Must be read before FollowSurface moves the light, because Play returns the light to this
  // position and the reach is measured from it.
  RestLocalPosition = LightB->GetTransform()->LocalPosition();
  Stop();
}

void FlashLightEffect::Play() {
  LightB->GetTransform()->SetLocalPosition(RestLocalPosition);
  Particles->Play();
  Rate = 1;
  SetEnabled(KeepEnabled);
}
void FlashLightEffect::Stop() {
  // Update has to keep running after the stop, since it is what fades the lights out.
  SetEnabled(KeepEnabled);
  Rate = -1;
  if (Particles) Particles->Stop();
}

void FlashLightEffect::Update() {
  auto shine = [&](float& time, const AnimationCurve& curve, const Ref<Light>& light,
                   const Ref<EffectCompanion>& extra) {
    const float end = curve.Length() > 0 ? curve.Keys().back().Time : 0;
    // The time stops at the last key, so the light holds that value during long fire. After Stop
    // it runs back from where it is: stopped at 0.2 s, it needs 0.2 s to reach the start.
    time = Mathf::Clamp(time + Rate * Time::DeltaTime(), 0, end);
    light->Intensity = curve.Evaluate(time);
    light->SetEnabled(light->Intensity > Mathf::Epsilon);
    if (extra) extra->SetEnabled(light->Enabled());
  };
  shine(TimeA, IntensityCurveA, LightA, LightExtraA);
  shine(TimeB, IntensityCurveB, LightB, LightExtraB);
  // A light goes out here only if its curve starts at about 0. Checking Rate keeps the effect
  // running when it has just started and both lights are still dark.
  if (Rate < 0 && !LightA->Enabled() && !LightB->Enabled()) SetEnabled(false);
}

void FlashLightEffect::FollowSurface() {
  const float reach = RestLocalPosition.Z + LightReach;
  const Vector3 place = GetTransform()->Position(), forward = GetTransform()->Forward();
  RaycastHit hit;
  // Starts one unit behind the effect, so that a surface right at the muzzle is still hit.
  const bool isBlocked = Physics::Linecast(place - forward, place + forward * reach, hit, LayerMasks::Surfaces);
  const float target = isBlocked ? Vector3::Distance(place, hit.Point) : reach;
  const float speed = isBlocked ? LightFollowSpeedBlocked : LightFollowSpeed;
  Vector3 light = LightB->GetTransform()->LocalPosition();
  // Covers a share of the remaining distance: with 0.02 s per frame and a speed of 4 that is 8%,
  // so the light glides instead of jumping.
  light.Z = Mathf::Lerp(light.Z, target, Time::DeltaTime() * speed);
  LightB->GetTransform()->SetLocalPosition(light);
}

void FlashLightEffect::ApplyEffectQuality(const EffectQualitySettings& quality) {
  if (quality.LightsEnabled) return;
  // From now on Play and Stop leave the component disabled. Update can then no longer darken the
  // lights, so they are switched off here. Nothing in this method turns them on again.
  KeepEnabled = false;
  LightB->SetEnabled(false);
  LightA->SetEnabled(false);
  SetEnabled(false);
}

void FlashLightEffectWithParticles::LimitParticles(const std::array<int, 3>& limits) {
  for (int i = 0; i < 3; ++i) At(ExtraParticles, i)->Main.MaxParticles = At(limits, i);
}
void ParticleFlashLightEffect::ApplyEffectQuality(const EffectQualitySettings& quality) {
  FlashLightEffect::ApplyEffectQuality(quality);
  // Applies even when the lights are off, since the early return is in the base method.
  LimitParticles(quality.ParticleLimitsA);
}
void ParticleFlashLightEffect::AddCollisionLayer(int layer) {
  for (int i : {1, 2}) {
    int& mask = At(ExtraParticles, i)->Collision.CollidesWith;
    mask = BitMask::Set(mask, layer);
  }
}
void FlashLightEffectWithParticlesB::ApplyEffectQuality(const EffectQualitySettings& quality) {
  FlashLightEffect::ApplyEffectQuality(quality);
  LimitParticles(quality.ParticleLimitsB);
}

void FlashLightEffectHolder::Create(const MuzzlePoints& muzzles) {
  Ref<GameObject> object = Instantiate(Prefab);
  SceneObjectUtil::AttachAndReset(object->GetTransform(), muzzles.CurrentSeen());
  Instance = object->GetComponent<FlashLightEffect>();
  RenderQueue::SetInChildren(object, RenderQueue::Effects);
}

namespace {

class FlashLightEffectSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<FlashLightEffectHolder> Effect;
    Has<MuzzlePoints> Muzzles;
  };
  struct FiringNode : WeaponNode {
    Has<TriggerFiringState> IsHeld;
  };

  FlashLightEffectSystem() {
    On<&FlashLightEffectSystem::Create>();
    OnLate<&FlashLightEffectSystem::Play>();  // late, because it needs the instance that `Create` adds
    On<&FlashLightEffectSystem::PlayAgain>();
    On<&FlashLightEffectSystem::Stop>();
  }

  void Create(ComponentAddedEvent&, WeaponNode& weapon) {
    weapon.Effect->Create(*weapon.Muzzles);
    // A component that is already there is kept, so its values take precedence over the player's
    // options.
    if (!weapon.Entity->HasComponentOf<EffectQualitySettings>()) {
      weapon.Entity->AddComponentOf<EffectQualitySettings>([](auto& quality) { quality.TakeOptions(); });
    }
    weapon.Effect->Instance->ApplyEffectQuality(weapon.Entity->GetComponentOf<EffectQualitySettings>());
  }
  void Play(ComponentAddedEvent&, FiringNode& weapon) { weapon.Effect->Instance->Play(); }
  /// Starts the effect when the vehicle appears, because it was invisible until then.
  void PlayAgain(ComponentAddedEvent& event, NodeWith<PartsShownMarker>&,
                 Each<Joined<VehicleGroupComponent, FiringNode>> weapon) {
    Play(event, *weapon);
  }
  void Stop(ComponentRemovedEvent&, FiringNode& weapon) {
    if (weapon.Effect->Instance) weapon.Effect->Instance->Stop();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, FlashLightEffectSystem);

}  // namespace game
