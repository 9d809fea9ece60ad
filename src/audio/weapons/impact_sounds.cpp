/*
 * Turns an impact report of a vehicle into a sound that is louder the stronger the impact.
 * OnImpact drops weak impacts first, then SpawnImpactSound picks a source prefab and a clip by the
 * kind of impact and requests an instance from EffectPlacement. The position in the clip rotation
 * is kept in the vehicle's settings and advances even when no instance is available.
 */
#include "audio/weapons/impact_sounds.h"

#include "battle/vehicle/contacts/impact_report.h"
#include "battle/world/effects/effect_placement.h"
#include "battle/world/effects/surface_effects.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(ImpactSoundSettings);

namespace {

/// Plays a sound when a vehicle lands or hits something. The volume depends on the strength of the impact.
class ImpactSoundSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<ImpactSoundSettings> Sounds;
    Has<SceneObjectComponent> Model;
  };
  ImpactSoundSystem() { On<&ImpactSoundSystem::OnImpact>(); }

  void OnImpact(ImpactReportEvent& impact, VehicleNode& vehicle) {
    const ImpactSoundSettings& sounds = *vehicle.Sounds;
    // With the default limits of 1 and 64, an impact at 4 m/s has a strength of 16 and a volume of
    // 15/63, about 0.24. From 8 m/s on the volume is 1, and at 1 m/s or less it is not positive.
    const float volume =
        std::min((impact.NormalSpeedSquared - sounds.MinStrength) / (sounds.MaxStrength - sounds.MinStrength), 1.0f);
    // The negated form also returns for NaN, which 0/0 gives when both limits and the strength are
    // equal.
    if (!(volume > 0)) return;
    Ref<AudioSource> source = SpawnImpactSound(impact, *vehicle.Sounds, vehicle.Model->GameObject->GetTransform());
    if (!source) return;
    source->SetVolume(volume);
    source->Play();
  }

 private:
  /// Returns null if no instance is available.
  Ref<AudioSource> SpawnImpactSound(const ImpactReportEvent& impact, ImpactSoundSettings& sounds,
                                    const Ref<Transform>& place) {
    const bool isHard = IsHard(impact);
    const Ref<AudioSource>& prefab = isHard ? sounds.AltSound : sounds.BaseSound;
    // The alternative source brings its own clip. If the same source is set for both roles, hard
    // impacts take part in the rotation too.
    const Ref<AudioClip> clip = isHard && prefab != sounds.BaseSound ? prefab->Clip : NextClip(sounds);
    Ref<GameObject> instance = EffectPlacement::Request(*this, prefab->GetGameObject(), clip->Length + 0.2f);
    if (!instance) return {};
    SceneObjectUtil::AttachAndReset(instance->GetTransform(), place);
    instance->SetActive(true);
    Ref<AudioSource> source = instance->GetComponent<AudioSource>();
    source->Clip = clip;
    return source;
  }

  static bool IsHard(const ImpactReportEvent& impact) {
    using enum ImpactKind;
    switch (impact.Kind) {
      case Vehicle:
      case Wall:
        return true;
      case Level:
      case SlopeLanded:
        return false;
      case SlopeHit: {
        Ref<SurfaceEffectTable> table = Object::FindObjectOfType<SurfaceEffectTable>();
        Ref<SurfaceEffectVariant> surface = table ? table->Select(impact.OtherTransform, {}) : nullptr;
        // Without a table or a matching variant the slope counts as soft and gets the base sound.
        return surface && surface->Kind >= 4;
      }
    }
    throw ArgumentError("no sound for an impact of kind " + ToText(impact.Kind));
  }

  static Ref<AudioClip> NextClip(ImpactSoundSettings& sounds) {
    if (sounds.Clips.empty()) throw ArgumentError("the vehicle has no impact sounds");
    Ref<AudioClip> clip = At(sounds.Clips, sounds.NextClip);
    // Three clips play in the order 0, 1, 2, 0. The check for an empty list must come first,
    // because the remainder would otherwise divide by zero.
    sounds.NextClip = (sounds.NextClip + 1) % static_cast<int>(sounds.Clips.size());
    return clip;
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, ImpactSoundSystem);

}  // namespace game
