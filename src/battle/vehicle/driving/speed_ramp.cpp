/*
 * Computes the engine's load from the driver's input in each fixed step. Setup creates the ramp
 * from the configured base, and the ghost events exchange that base later. `Step` first repairs
 * the configured numbers, then decides whether the raised limit applies, and finally moves
 * `Current` towards the limit for driving or turning. All state is in `SpeedRampComponent`, so
 * replacing that component restarts the ramp.
 */
#include "battle/vehicle/driving/speed_ramp.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(SpeedRampConfigComponent);
REGISTER(SpeedRampBaseComponent);
REGISTER(RampModeComponent);
REGISTER(SpeedRampScaleComponent);
REGISTER(SpeedRampGainComponent);

namespace {

/// Raises the engine's load while the driver gives input.
class SpeedRampSystem : public EntityLookup {
 public:
  struct ConfigNode : Node {
    Has<SpeedRampConfigComponent> Config;
    Has<SpeedRampBaseComponent> Base;
    Has<PartsShownMarker> IsThere;
  };
  struct GhostNode : Node {
    Has<GhostComponent> Ghost;
  };
  struct BaseNode : Node {
    Has<SpeedRampComponent> Ramp;
    Has<SpeedRampBaseComponent> Base;
  };
  struct ControlNode : Node {
    Has<ControlEnabledComponent> Control;
  };
  struct RampNode : Node {
    Has<SpeedRampComponent> Ramp;
    Has<SpeedRampConfigComponent> Config;
    Has<RampModeComponent> Mode;
    Has<SpeedRampScaleComponent> Scale;
    Has<SpeedRampGainComponent> Gain;
    Has<ChassisComponent> Chassis;
    Has<TracksComponent> Tracks;
  };

  SpeedRampSystem() {
    On<&SpeedRampSystem::SetUpSpeedRamp>();
    On<&SpeedRampSystem::UseGhostBase>();
    On<&SpeedRampSystem::UseNormalBase>();
    On<&SpeedRampSystem::ResetRamp>();
    On<&SpeedRampSystem::Step>();
  }

  void SetUpSpeedRamp(ComponentAddedEvent&, ConfigNode& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<SpeedRampComponent>();  // from an earlier configuration
    vehicle.Entity->AddComponentOf<SpeedRampComponent>([&](auto& ramp) { ramp.Base = vehicle.Base->Normal; });
  }
  void UseGhostBase(ComponentAddedEvent&, GhostNode&, Self<BaseNode> vehicle) {
    vehicle->Ramp->Base = vehicle->Base->Ghost;
  }
  void UseNormalBase(ComponentRemovedEvent&, GhostNode&, Self<BaseNode> vehicle) {
    vehicle->Ramp->Base = vehicle->Base->Normal;
  }
  // Clearing the timer and `Active` means that a request has to last for the whole delay again
  // before the raised limit returns.
  void ResetRamp(ComponentRemovedEvent&, ControlNode&, Self<BaseNode> vehicle) {
    SpeedRampComponent& ramp = *vehicle->Ramp;
    ramp.Current = ramp.Timer = 0;
    ramp.Active = false;
  }

  void Step(FixedUpdateEvent& event, RampNode& vehicle) {
    Mend(vehicle);
    SpeedRampComponent& ramp = *vehicle.Ramp;
    const SpeedRampConfigComponent& config = *vehicle.Config;
    bool isWanted = vehicle.Mode->Requested;
    // The timer runs only while the request differs from the active mode, so a short change of
    // mind resets it. With a delay of 0.5 s and steps of 0.125 s, the mode switches in the fourth
    // step. With a delay of 0 it switches at once, because 0 >= 0.
    ramp.Timer = isWanted != ramp.Active ? ramp.Timer + event.DeltaTime : 0;
    if (ramp.Timer >= config.SwitchDelay) ramp.Active = isWanted;

    float move = vehicle.Chassis->EffectiveMoveAxis, turn = vehicle.Chassis->EffectiveTurnAxis;
    // Without ground contact the normal limits apply, but `Active` stays set, so the raised limit
    // returns on landing without a new delay.
    bool isRaised = ramp.Active && vehicle.Tracks->ContactCount() > 0;
    const SpeedRampScaleComponent& scale = *vehicle.Scale;
    const SpeedRampGainComponent& gain = *vehicle.Gain;
    // Driving takes precedence over turning when both are given. A change from one to the other
    // keeps `Current`, which is only cut to the new limit.
    if (move != 0) {
      float limit = isRaised ? config.RaisedLimit : ramp.Base;
      ramp.Current = RampValue(ramp.Current, limit, move > 0 ? scale.ForwardGain : gain.BackwardGain, scale.MoveScale,
                               event.DeltaTime);
    } else if (turn != 0) {
      float limit = isRaised ? config.RaisedLimit : config.TurnLimit;
      ramp.Current = RampValue(ramp.Current, limit, turn > 0 ? gain.PositiveTurnGain : gain.NegativeTurnGain,
                               scale.TurnScale, event.DeltaTime);
    } else {
      ramp.Current = 0;
    }
  }

 private:
  static void Mend(RampNode& vehicle) {
    // Writes through pointers into the components, so a bad number is reported once and not in
    // every step. Bad values are replaced, not clamped: a limit of -0.2 becomes 1, not 0. `Base`
    // is checked here because the ghost events can copy a bad number into it at any time.
    for (float* limit : {&vehicle.Ramp->Base, &vehicle.Config->RaisedLimit, &vehicle.Config->TurnLimit}) {
      MendNumber("a limit of the engine's load", *limit, 0, 1, 1);
    }
    for (float* rate :
         {&vehicle.Scale->MoveScale, &vehicle.Scale->TurnScale, &vehicle.Scale->ForwardGain,
          &vehicle.Gain->BackwardGain, &vehicle.Gain->PositiveTurnGain, &vehicle.Gain->NegativeTurnGain}) {
      MendNumber("a rate of the engine's load", *rate, 0, 1e3f, 1);
    }
  }

  /// Raises a value up to a limit. A higher limit makes the value rise faster.
  static float RampValue(float value, float limit, float gain, float scale, float seconds) {
    // With limit 0.8, gain 1, scale 2 and a step of 0.02 s, the value grows by 0.008. From 0 it
    // takes scale / gain = 2 seconds to reach any limit. A value above a lowered limit drops to it
    // at once. The comparison below is also false for NaN and infinity, so a scale of 0 gives the
    // limit.
    float next = value + gain * limit / scale * seconds;
    return next < limit ? next : limit;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, SpeedRampSystem);

}  // namespace game
