/*
 * Runs an effect that covers the world, by writing its strength, radius, flash and centre into
 * global shader values. Components and signals of a device start it; it then goes from Appearing
 * to Full by itself, waits there for a pulse or vanish request, and returns through Vanishing to
 * Off. SetState does the work of a change and Update that of a frame. The states it enters are
 * also sent as events to the device's entity, where GlobalEffectSystem passes them to a state
 * machine. Init must come first, because the events need Target and the start needs Centre.
 */
#include "extras/fx/vehicle_model/world/global_effect.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/module_activation.h"
#include "extras/fx/vehicle_model/world/ready_systems.h"
#include "framework/entity.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/shader.h"
#include "services/boot/engine_access.h"

namespace game {

REGISTER(GlobalShaderEffect);
REGISTER(WorldEffectOn);
REGISTER(WorldEffectEnding);
REGISTER(WorldEffectOffState);
REGISTER(WorldEffectAppearingState);
REGISTER(WorldEffectFullState);
REGISTER(WorldEffectPulsingState);
REGISTER(WorldEffectVanishingState);

void GlobalShaderEffect::Init(IEntity& target, const Ref<Transform>& centre) {
  Target = target.Share();
  Centre = centre;
  Shader::SetGlobalFloat(ConstantId, GlobalConstant);
  SetState(Off);
  SetEnabled(false);
}
void GlobalShaderEffect::Begin() {
  AnyActive = true;
  SetState(Appearing);
}

void GlobalShaderEffect::SetStrength(float value) {
  Strength = Mathf::Clamp01(value);
  Shader::SetGlobalFloat(StrengthId, Strength);
}
void GlobalShaderEffect::SetFlash(float value) {
  FlashValue = Mathf::Clamp01(value);
  Shader::SetGlobalFloat(FlashId, FlashValue);
}
void GlobalShaderEffect::SetRadius(float value) {
  Radius = Mathf::Clamp(value, 0, MaxRadius);
  Shader::SetGlobalFloat(RadiusId, Radius);
}
void GlobalShaderEffect::PublishCentre() {
  Vector3 place = Centre->Position();
  Shader::SetGlobalVector(PositionId, Vector4(place.X, place.Y, place.Z, 1));
}
void GlobalShaderEffect::StopFlashSounds() {
  RampSound->StopNow();
  FlashSound->StopNow();
}
void GlobalShaderEffect::Flash() {
  StopFlashSounds();
  // With the default FlashRampSeconds of 1, this start value fades to 0 in 0.375 seconds, before
  // the hold of 0.5 seconds is over.
  SetFlash(0.375f);
  FlashSound->PlayNow();
  flashTimer = FlashHold;
  flashing = true;
}

void GlobalShaderEffect::SetState(int state) {
  int previous = std::exchange(State, state);
  SetFlash(0);
  // A pulse requested while the effect still fades in, say at strength 0.4, makes it vanish from
  // there instead, in 0.4 * 1.5 = 0.6 seconds.
  if (state == Pulsing && previous == Appearing && Strength < 1) return SetState(Vanishing);
  if (state < Off || state > Vanishing)
    throw ArgumentError("unknown state of a shader effect: " + std::to_string(state));
  SetEnabled(state != Off);
  AnyActive = state != Off;
  StopFlashSounds();
  switch (state) {
    case Off:
      SetStrength(0);
      SetRadius(0);
      StartSound->FadeOut();
      EngineAccess::SendEventToBoundEntity<GlobalEffectOffEvent>(Target);
      break;
    // Strength and radius are not reset, so a restart during Vanishing goes on from the present
    // values.
    case Appearing:
      // The centre is read once here and not in Update, so the effect stays where the device was
      // when it began.
      PublishCentre();
      EndSound->FadeOut();
      StartSound->PlayNow();
      EngineAccess::SendEventToBoundEntity<GlobalEffectAppearEvent>(Target);
      break;
    case Full:
      flashTimer = FirstFlashDelay;
      flashing = false;
      firstFlashPending = true;
      SetStrength(1);
      SetRadius(MaxRadius);
      EndSound->FadeOut();
      EngineAccess::SendEventToBoundEntity<GlobalEffectFullEvent>(Target);
      break;
    case Pulsing:
      pulseElapsed = 0;
      pauseTimer = -1;
      rising = false;
      StartSound->FadeOut();
      EndSound->PlayNow();
      EngineAccess::SendEventToBoundEntity<GlobalEffectPulseEvent>(Target);
      break;
    case Vanishing:
      StartSound->FadeOut();
      EndSound->PlayNow();
      EngineAccess::SendEventToBoundEntity<GlobalEffectVanishEvent>(Target);
      break;
  }
}

// Without this, the shaders would keep the last strength when the behaviour is disabled from
// elsewhere, as no Update would run to fade it.
void GlobalShaderEffect::OnDisable() {
  AnyActive = false;
  SetStrength(0);
}

void GlobalShaderEffect::Update() {
  float seconds = Time::DeltaTime();
  switch (State) {
    case Off:
      SetEnabled(false);
      break;
    case Appearing:
      SetStrength(Strength + seconds / FadeInSeconds);
      Grow();
      // Both must be complete. With the defaults the strength needs 0.5 seconds and the radius 15,
      // so Full begins after about 15 seconds.
      if (Strength >= 1 && Radius >= MaxRadius) SetState(Full);
      break;
    case Full:
      UpdateFlashes();
      break;
    case Pulsing:
      UpdatePulse();
      break;
    case Vanishing:
      SetStrength(Strength - seconds / FadeOutSeconds);
      if (Strength <= 0) SetState(Off);
      break;
  }
}
void GlobalShaderEffect::Grow() { SetRadius(Radius + Time::DeltaTime() * MaxRadius / GrowSeconds); }

// Updates the flash. It decays during `FlashHold`, jumps to full strength, and then fades out until the next flash.
void GlobalShaderEffect::UpdateFlashes() {
  flashTimer -= Time::DeltaTime();
  if (firstFlashPending) {
    if (flashTimer > 0) return;
    firstFlashPending = false;
    return Flash();
  }
  if (flashing) {
    if (flashTimer > 0) return SetFlash(FlashValue - Time::DeltaTime() / FlashRampSeconds);
    flashTimer = FlashRampSeconds;
    flashing = false;
    RampSound->PlayNow();
    return SetFlash(1);
  }
  if (flashTimer <= 0) return Flash();
  // The timer runs down from FlashRampSeconds. With a ramp of 1 and a start of 0.5, a timer of
  // 0.75 gives 0.5, and from 0.5 down the value is clamped to 0. The two settings must differ, or
  // this divides by zero.
  SetFlash((flashTimer - FlashRampStart) / (FlashRampSeconds - FlashRampStart));
}

void GlobalShaderEffect::UpdatePulse() {
  // Pulsing can begin at full strength while the radius is still growing, so the growth goes on
  // here.
  Grow();
  pauseTimer -= Time::DeltaTime();
  if (pauseTimer > 0) return;
  // Reached only outside pauses, so PulseSeconds does not include them.
  pulseElapsed += Time::DeltaTime();
  if (pulseElapsed >= PulseSeconds) {
    // Lets the fade-out start from full strength, at whatever point of a pulse the time ran out.
    SetStrength(1);
    return SetState(Vanishing);
  }
  // One period goes down and up again: with a minimum of 0.25 and a period of 2 seconds, the speed
  // is 0.75 * 2 / 2 = 0.75 per second, or 0.075 in a frame of 0.1 seconds.
  float step = (1 - PulseMin) * 2 / PulsePeriod * Time::DeltaTime();
  SetStrength(rising ? Strength + step : Strength - step);
  if (rising && Strength >= 1) {
    pauseTimer = TopPause;
    rising = false;
  } else if (!rising && Strength <= PulseMin) {
    // A frame can overshoot the minimum, since SetStrength itself stops only at 0.
    SetStrength(PulseMin);
    pauseTimer = BottomPause;
    rising = true;
  }
}

void GlobalEffectObjectSwitch::Update() {
  bool isWanted = GlobalShaderEffect::AnyActive.Get();
  // Object must not be the one that carries this switch, since a hidden object gets no Update to
  // show itself again.
  if (Object->ActiveSelf() != isWanted) Object->SetActive(isWanted);
}

void BoundsEnlarger::Start() {
  Ref<Mesh> mesh = Object->GetComponent<MeshFilter>()->Mesh();
  Bounds bounds = mesh->Bounds();
  mesh->SetBounds(Bounds(bounds.Center, bounds.Size() * 1000));
  SetEnabled(false);
  Object->SetActive(false);
}

namespace {

struct OffNode : Node {
  Has<WorldEffectOffState> State;
};
struct AppearingNode : Node {
  Has<WorldEffectAppearingState> State;
};
struct FullNode : Node {
  Has<WorldEffectFullState> State;
};
struct PulsingNode : Node {
  Has<WorldEffectPulsingState> State;
};
struct VanishingNode : Node {
  Has<WorldEffectVanishingState> State;
};

/// Runs the effect of a device.
class GlobalEffectSystem : public EntityLookup {
 public:
  struct DeviceNode : Node {
    Has<GlobalShaderEffect> Effect;
  };
  struct NewNode : DeviceNode {
    Has<SceneObjectComponent> Centre;
  };
  struct ReadyNode : DeviceNode {
    Has<WorldEffectReady> IsReady;
  };
  struct SwitchedNode : ReadyNode {
    Has<WorldEffectOn> IsOn;
  };
  struct EndingNode : ReadyNode {
    Has<WorldEffectEnding> IsEnding;
  };
  struct DestroyedNode : ReadyNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct StateNode : Node {
    Has<GlobalEffectStateComponent> States;
  };

  GlobalEffectSystem() {
    On<&GlobalEffectSystem::Initialise>();
    On<&GlobalEffectSystem::Begin>();
    On<&GlobalEffectSystem::BeginByAction>();
    On<&GlobalEffectSystem::BeginByActivation>();
    On<&GlobalEffectSystem::Pulse>();
    On<&GlobalEffectSystem::PulseByActivation>();
    On<&GlobalEffectSystem::Vanish>();
    On<&GlobalEffectSystem::VanishAtEnd>();
    On<&GlobalEffectSystem::VanishWithDevice>();
    On<&GlobalEffectSystem::RelayOff>();
    On<&GlobalEffectSystem::RelayAppear>();
    On<&GlobalEffectSystem::RelayFull>();
    On<&GlobalEffectSystem::RelayPulse>();
    On<&GlobalEffectSystem::RelayVanish>();
    On<&GlobalEffectSystem::SwitchState>();
  }

  void Initialise(ComponentAddedEvent&, NewNode& device) {
    // The machine must exist before Init, because Init enters Off and the event for that needs a
    // StateNode.
    device.Entity->AddComponentOf<GlobalEffectStateComponent>([](auto& states) {
      states.Machine.template AddState<OffNode>();
      states.Machine.template AddState<AppearingNode>();
      states.Machine.template AddState<FullNode>();
      states.Machine.template AddState<PulsingNode>();
      states.Machine.template AddState<VanishingNode>();
    });
    device.Effect->Init(*device.Entity, device.Centre->GameObject->GetTransform());
    // Comes last: the handlers that start or stop the effect need this component, so they cannot
    // reach an effect without Target and Centre.
    device.Entity->AddComponentOf<WorldEffectReady>();
  }

  void Begin(ComponentAddedEvent&, SwitchedNode& device) { device.Effect->Begin(); }
  void BeginByActivation(ActivationSignal&, ReadyNode& device) { device.Effect->Begin(); }
  void BeginByAction(DelayedActionSignal&, ReadyNode& device) { device.Effect->Begin(); }
  void Pulse(ComponentAddedEvent&, EndingNode& device) { device.Effect->StartPulse(); }
  void PulseByActivation(ActivationPairSignal&, ReadyNode& device) { device.Effect->StartPulse(); }
  void Vanish(ComponentRemovedEvent&, SwitchedNode& device) { device.Effect->StartVanish(); }
  void VanishAtEnd(ComponentRemovedEvent&, EndingNode& device) { device.Effect->StartVanish(); }
  void VanishWithDevice(ComponentAddedEvent&, DestroyedNode& device) { device.Effect->StartVanish(); }

  void RelayOff(GlobalEffectOffEvent&, StateNode& device) { Change<OffNode>(device); }
  void RelayAppear(GlobalEffectAppearEvent&, StateNode& device) { Change<AppearingNode>(device); }
  void RelayFull(GlobalEffectFullEvent&, StateNode& device) { Change<FullNode>(device); }
  void RelayPulse(GlobalEffectPulseEvent&, StateNode& device) { Change<PulsingNode>(device); }
  void RelayVanish(GlobalEffectVanishEvent&, StateNode& device) { Change<VanishingNode>(device); }
  void SwitchState(ChangeStateEvent& event, StateNode& device) { device.States->Machine.ChangeState(event.State); }

 private:
  template <class State>
  void Change(StateNode& device) {
    ChangeStateEvent change(ClassOf<State>());
    // The change goes through SwitchState, so that is the one place in this class where the
    // machine changes state.
    ScheduleEventOnNode(change, device);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, GlobalEffectSystem);

}  // namespace game
