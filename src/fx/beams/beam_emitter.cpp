/*
 * Passes the light of charged weapons to shaders while the trigger is held. A new emitter first
 * gets the property id that FiringNode requires; from then on each late frame writes the emitter's
 * position and strength to a global shader vector, and the end of firing sets the strength to 0.
 * Separately, the material of the weapon's part gets a flag that is 1 while firing and 0
 * afterwards.
 */
#include "fx/beams/beam_emitter.h"

#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "framework/system.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"

namespace game {

REGISTER(BeamEmitter);

namespace {

const PropertyId EmitterProperty = "_BeamEmitter", RangeProperty = "_BeamRange";

class BeamEmitterSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<BeamEmitter> Emitter;
  };
  struct FiringNode : Node {
    Has<BeamEmitter> Emitter;
    Has<WeaponCharge> Charge;
    Has<ShaderPropertyIdComponent> Property;
    Has<TriggerFiringState> IsHeld;
  };
  struct FiringLookNode : Node {
    Has<BeamEmitter> Emitter;
    Has<PartRendererComponent> Part;
    Has<TriggerFiringState> IsHeld;
  };

  BeamEmitterSystem() {
    On<&BeamEmitterSystem::RegisterPropertyId>();
    On<&BeamEmitterSystem::SetRangeOn>();
    On<&BeamEmitterSystem::SetRangeOff>();
    On<&BeamEmitterSystem::UpdateGlobal>();
    On<&BeamEmitterSystem::ClearGlobal>();
  }

  void RegisterPropertyId(ComponentAddedEvent&, NewNode& weapon) {
    weapon.Entity->AddComponentOf<ShaderPropertyIdComponent>([](auto& property) { property.Id = EmitterProperty.Id; });
  }

  void SetRangeOn(ComponentAddedEvent&, FiringLookNode& weapon) { SetRange(*weapon.Part, 1); }
  void SetRangeOff(ComponentRemovedEvent&, FiringLookNode& weapon) { SetRange(*weapon.Part, 0); }

  void UpdateGlobal(LateFrameEvent&, FiringNode& weapon) {
    // A charge of 1 gives 0, and 0.9 gives 0.75. From about 0.867 downwards the clamp in
    // SetEmitterVector holds the strength at 1.
    SetEmitterVector(weapon, (1 - weapon.Charge->Value) * 7.5f);
  }
  void ClearGlobal(ComponentRemovedEvent&, FiringNode& weapon) { SetEmitterVector(weapon, 0); }

 private:
  static void SetRange(const PartRendererComponent& part, float isOn) {
    // Only the third component switches; the other values are the same for on and off.
    if (part.Renderer) part.Renderer->Material()->SetColor(RangeProperty, {30, 100, isOn, 0});
  }
  static void SetEmitterVector(FiringNode& weapon, float strength) {
    const Vector3 place = weapon.Emitter->GetTransform()->Position();
    Shader::SetGlobalVector(PropertyId(weapon.Property->Id), {place.X, place.Y, place.Z, Mathf::Clamp01(strength)});
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, BeamEmitterSystem);

}  // namespace game
