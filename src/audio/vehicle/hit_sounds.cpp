#include "audio/vehicle/hit_sounds.h"

#include "audio/weapons/point_sound.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/hits/hit_source.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/world/effects/surface_effects.h"
#include "framework/system.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(HitSoundHolder);
REGISTER(SurfaceSoundHolder);

namespace {

class HitSoundSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;  // excludes the weapon, which gets the same event as the vehicle
    Has<HitSoundHolder> Sounds;
  };
  struct WeaponNode : Node {
    Has<SurfaceSoundHolder> Sounds;
    Lacks<StreamSoundMarker> HasShots;
  };
  struct StreamNode : Node {
    Has<StreamSoundMarker> Streams;
  };
  struct TableNode : Node {
    Has<SurfaceEffectTable> Table;
  };

  HitSoundSystem() {
    On<&HitSoundSystem::PlaySound>();
    On<&HitSoundSystem::PlayOptionalSound>();
    On<&HitSoundSystem::PlaySurfaceSound>();
  }

  /// Ignores streams, because they hit continuously and have a sound of their own.
  void PlaySound(ImpactEvent&, VehicleNode& vehicle, AmongTargets<All<NodeList<Node>>> targets,
                 AmongTargets<All<Optional<StreamNode>>> stream) {
    if (!stream && HitSource::IsOther(*vehicle.Entity, targets)) vehicle.Sounds->Hit->Play();
  }
  void PlayOptionalSound(VehicleExplodedEvent&, VehicleNode& vehicle) {
    if (vehicle.Sounds->Explosion) vehicle.Sounds->Explosion->Play();
  }
  void PlaySurfaceSound(HitListEvent& shot, WeaponNode& weapon, All<TableNode> surfaces) {
    RaycastHit hit;
    if (!shot.Surface || !FindSurface(*shot.Surface, hit)) return;
    Ref<SurfaceEffectVariant> surface = surfaces->Table->Select(hit.Transform(), PhysicsUtil::HitTextureCoord(hit));
    if (!surface) return;
    if (surface->Kind >= 1 && surface->Kind <= 3) PlayAt(shot.Surface->Point, *weapon.Sounds->First);
    if (surface->Kind == 4 || surface->Kind == 5) PlayAt(shot.Surface->Point, *weapon.Sounds->Second);
  }

 private:
  static void PlayAt(const Vector3& place, AudioSource& sound) {
    PhysicsUtil::SetPositionSafe(*sound.GetTransform(), place);
    sound.Play();
  }
  /// Finds the surface where a shot ended. The event only contains the position and the normal.
  static bool FindSurface(const StaticHit& place, RaycastHit& hit) {
    constexpr float reach = 0.1f;  // metres in front of the surface and behind it
    return Physics::Raycast(place.Point + place.Normal * reach, -place.Normal, hit, 2 * reach,
                            LayerMasks::SurfacesTargetsAndGhosts);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, HitSoundSystem);

}  // namespace game
