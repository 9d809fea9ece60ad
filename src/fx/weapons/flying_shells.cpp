/*
 * Gives projectiles a visible object and ends their flight with a burst. Show creates the object
 * from the settings of the weapon that fired and stores it on the projectile's entity, Follow
 * copies the flight state to it in each late frame, and Hide destroys it. Burst works from the hit
 * events and doesn't need the object.
 */
#include "fx/weapons/flying_shells.h"

#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/projectiles/projectile_state.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

REGISTER(FlyingShellSettings);

namespace {

struct FlyingShellComponent : PlainComponent {
  Ref<GameObject> Object;
};

class FlyingShellSystem : public EntityLookup {
 public:
  struct FlyingNode : Node {
    Has<ProjectileState> Flight;
    Has<ShotSource> Source;
    Has<ProjectileFlightMarker> Flies;
  };
  struct ShownNode : Node {
    Has<ProjectileState> Flight;
    Has<FlyingShellComponent> Shell;
  };
  struct WeaponNode : Node {
    Has<FlyingShellSettings> Look;
  };
  using Weapons = Each<Joined<VehicleGroupComponent, WeaponNode>>;

  FlyingShellSystem() {
    On<&FlyingShellSystem::Show>();
    On<&FlyingShellSystem::Follow>();
    On<&FlyingShellSystem::Hide>();
    On<&FlyingShellSystem::Burst>();
  }

  void Show(ComponentAddedEvent&, FlyingNode& shell, Weapons weapon) {
    // The join offers each matching weapon of the vehicle, so the others are skipped; otherwise
    // one projectile could get several objects.
    if (weapon->Entity->Id() != shell.Source->Value) return;
    const Ref<GameObject> object = Object::Instantiate(weapon->Look->Prefab);
    // Placed at once, so that the object doesn't wait at the prefab's pose until the next Follow.
    Place(*object, *shell.Flight);
    shell.Entity->AddComponentOf<FlyingShellComponent>([&](auto& shown) { shown.Object = object; });
  }
  void Follow(LateFrameEvent&, ShownNode& shell) {
    if (shell.Shell->Object) Place(*shell.Shell->Object, *shell.Flight);
  }
  void Hide(ComponentRemovedEvent&, ShownNode& shell) { Object::Destroy(shell.Shell->Object); }

  void Burst(AnyOf<ProjectileTargetEvent, ProjectileSurfaceEvent> end, FlyingNode& shell, Weapons weapon) {
    if (weapon->Entity->Id() != shell.Source->Value) return;
    // Both kinds of event carry a Point, so one generic lambda serves hits on targets and on
    // surfaces.
    end.Visit([&](auto& hit) {
      EffectPlacement::RequestEffectAt(*this, hit.Point, weapon->Look->Burst, weapon->Look->BurstLifetime);
    });
  }

 private:
  static void Place(GameObject& object, const ProjectileState& flight) {
    object.GetTransform()->SetPose(flight.Position, Quaternion::LookRotation(flight.Direction));
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, FlyingShellSystem);

}  // namespace game
