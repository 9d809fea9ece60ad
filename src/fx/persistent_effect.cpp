#include "fx/persistent_effect.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(PersistentEffectSettings);

namespace {

class PersistentEffectSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<PersistentEffectSettings> Effect;
    Has<SceneObjectComponent> Model;
    Has<PartsShownMarker> IsPlaced;  // who meets an old wreck sees no explosion
  };

  PersistentEffectSystem() { On<&PersistentEffectSystem::Spawn>(); }

  void Spawn(VehicleExplodedEvent&, VehicleNode& vehicle) {
    Ref<GameObject> effect = EffectPlacement::Request(*this, vehicle.Effect->Prefab, vehicle.Effect->Lifetime);
    if (!effect) return;
    const Transform& place = *vehicle.Model->GameObject->GetTransform();
    EffectPlacement::Show(effect, place.Position(), place.Rotation());
    effect->GetTransform()->SetParent({});  // only what stands alone survives its scene
    Object::DontDestroyOnLoad(effect);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, PersistentEffectSystem);

}  // namespace game
