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
    Has<PartsShownMarker> IsPlaced;  // a player who joins later sees no explosion of an old wreck
  };

  PersistentEffectSystem() { On<&PersistentEffectSystem::Spawn>(); }

  void Spawn(VehicleExplodedEvent&, VehicleNode& vehicle) {
    Ref<GameObject> effect = EffectPlacement::Request(*this, vehicle.Effect->Prefab, vehicle.Effect->Lifetime);
    if (!effect) return;
    const Transform& place = *vehicle.Model->GameObject->GetTransform();
    EffectPlacement::Show(effect, place.Position(), place.Rotation());
    effect->GetTransform()->SetParent({});  // only objects without a parent survive their scene
    Object::DontDestroyOnLoad(effect);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, PersistentEffectSystem);

}  // namespace game
