/*
 * Runs a change of look through Off, FadingIn, On and FadingOut on the materials of a vehicle's
 * hull and turret. StagedMaterialEffect holds the timer and the state; SetState sends the entity
 * an event for the state it enters, and Update moves on to On or Off when a fade is done.
 * StagedMaterialAnimationSystem starts the fades when MaterialEffectOn comes or goes. It also
 * answers the events, mirroring the state in the entity's state machine and reporting start and
 * end under one effect key. Destruction switches the effect off without a fade.
 */
#include "fx/vehicle_model/materials/staged_material.h"

#include "battle/vehicle/vehicle_state.h"
#include "framework/entity.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"
#include "services/boot/engine_access.h"

namespace game {

REGISTER(StagedMaterialEffect);
REGISTER(MaterialEffectOn);
REGISTER(PlainMaterialEffect);
REGISTER(MaterialOffState);
REGISTER(MaterialOnState);
REGISTER(MaterialFadingInState);
REGISTER(MaterialFadingOutState);

void StagedMaterialEffect::Setup(IEntity& target, bool clearsSecondValue, const std::vector<Ref<Renderer>>& renderers) {
  Target = target.Share();
  Timer = 0;
  CollectMaterials(renderers);
  // Set directly, so no event goes out yet; SetUp calls SetOff afterwards for that.
  State = Off;
  if (clearsSecondValue) MaxSecondValue = 0;
}

void StagedMaterialEffect::SetState(int state) {
  // The old state is needed below: a fade that turns round halfway keeps its timer and its shader,
  // and goes on from where it is.
  int previous = std::exchange(State, state);
  switch (state) {
    case Off:
      // Off puts no shader back itself. SendFirstState answers this event and asks for the base
      // shaders.
      EngineAccess::SendEventToBoundEntity<MaterialOffEvent>(Target);
      SetEnabled(false);
      FadeInSound->FadeOut();
      Timer = 0;
      break;
    case On:
      EngineAccess::SendEventToBoundEntity<MaterialOnEvent>(Target);
      ApplyShaders(FullLevel, MaxSecondValue, OnShader);
      SetEnabled(false);
      FadeOutSound->FadeOut();
      // A fade out counts down from here, just as Off leaves 0 for the next fade in.
      Timer = Duration;
      break;
    case FadingIn:
      EngineAccess::SendEventToBoundEntity<MaterialFadingInEvent>(Target);
      if (previous == Off) ApplyShaders(0, 0, TransitionShader);
      // On and Off disable the component, so a fade has to enable it again to get its updates.
      SetEnabled(true);
      FadeInSound->PlayNow();
      FadeOutSound->FadeOut();
      break;
    case FadingOut:
      EngineAccess::SendEventToBoundEntity<MaterialFadingOutEvent>(Target);
      if (previous == On) ApplyShaders(FullLevel, MaxSecondValue, TransitionShader);
      SetEnabled(true);
      FadeInSound->FadeOut();
      FadeOutSound->PlayNow();
      break;
    default:
      break;
  }
}

void StagedMaterialEffect::Update() {
  if (State == FadingIn) {
    Timer += Time::DeltaTime();
    // The second share trails by CurveOffset, and the fade lasts until it reaches 1. With a
    // duration of 2 s and an offset of 0.25, done is 1 after 2 s, but On follows after 2.5 s.
    float done = Timer / Duration, lagged = done - CurveOffset;
    ApplyCurve(FadeInCurve, done, lagged);
    if (lagged >= 1) SetState(On);
  } else if (State == FadingOut) {
    Timer -= Time::DeltaTime();
    float left = Timer / Duration;
    ApplyCurve(FadeOutCurve, left, left - CurveOffset);
    // Here the share without the offset decides, so the same effect is off 2 s after leaving On.
    if (left <= 0) SetState(Off);
  }
}

namespace {

using OffNode = NodeWith<MaterialOffState>;
using OnNode = NodeWith<MaterialOnState>;
using FadingInNode = NodeWith<MaterialFadingInState>;
using FadingOutNode = NodeWith<MaterialFadingOutState>;

/// Sets up and runs the effect of a vehicle on its hull and turret.
class StagedMaterialAnimationSystem : public EntityLookup {
 public:
  struct EffectNode : Node {
    Has<StagedMaterialEffect> Effect;
  };
  struct HullNode : EffectNode {
    Has<RendererComponent> Part;
    // SetUp adds this marker at its end, so a hull that is ready no longer fits and is not set up
    // twice.
    Lacks<MaterialEffectReady> IsNew;
  };
  struct TurretNode : Node {
    Has<RendererComponent> Part;
    // The hull has a renderer too; the missing effect tells the turret apart.
    Lacks<StagedMaterialEffect> IsOther;
  };
  struct ReadyNode : EffectNode {
    Has<MaterialEffectReady> IsReady;
  };
  struct SwitchedNode : ReadyNode {
    Has<MaterialEffectOn> IsOn;
  };
  struct WreckNode : ReadyNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct WholeNode : EffectNode {
    Lacks<DestroyedComponent> IsWhole;
  };
  struct StateNode : Node {
    Has<MaterialEffectStateComponent> States;
  };

  StagedMaterialAnimationSystem() {
    On<&StagedMaterialAnimationSystem::Setup>();
    On<&StagedMaterialAnimationSystem::SetupForTurret>();
    On<&StagedMaterialAnimationSystem::FadeIn>();
    On<&StagedMaterialAnimationSystem::FadeInAgain>();
    On<&StagedMaterialAnimationSystem::FadeOut>();
    On<&StagedMaterialAnimationSystem::Off>();
    On<&StagedMaterialAnimationSystem::AnnounceEnd>();
    On<&StagedMaterialAnimationSystem::SendFirstState>();
    On<&StagedMaterialAnimationSystem::SendSecondState>();
    On<&StagedMaterialAnimationSystem::SwitchToOff>();
    On<&StagedMaterialAnimationSystem::SwitchToOn>();
    On<&StagedMaterialAnimationSystem::SwitchToFadingIn>();
    On<&StagedMaterialAnimationSystem::SwitchToFadingOut>();
    OnLate<&StagedMaterialAnimationSystem::AnnounceAgain>();  // late, because all effects are forgotten first
  }

  // Hull and turret can be created in any order; the last one starts the effect.
  void Setup(ComponentAddedEvent&, HullNode& hull, Joined<VehicleGroupComponent, NodeList<TurretNode>> turrets) {
    if (!turrets.empty()) SetUp(hull, turrets[0]);  // two guns share the visible turret
  }
  void SetupForTurret(ComponentAddedEvent&, TurretNode& turret, Joined<VehicleGroupComponent, HullNode> hull) {
    SetUp(*hull, turret);
  }

  void FadeIn(ComponentAddedEvent&, SwitchedNode& vehicle) { BeginFadeIn(vehicle); }
  // If DestroyedComponent goes while MaterialEffectOn is still there, the effect begins from Off
  // again.
  void FadeInAgain(ComponentRemovedEvent&, WreckNode&, Self<SwitchedNode> vehicle) { BeginFadeIn(*vehicle); }
  /// Restored materials end other effects, but not this one.
  void AnnounceAgain(MaterialArrayChangedEvent&, SwitchedNode& vehicle) { AnnounceBegin(vehicle); }
  void FadeOut(ComponentRemovedEvent&, SwitchedNode& vehicle) { vehicle.Effect->StartFadeOut(); }
  void Off(ComponentAddedEvent&, WreckNode& vehicle) {
    vehicle.Effect->SetOff();
    vehicle.Effect->SetValues(0, 0);  // otherwise the effect would restart in the middle of a fade
  }
  void AnnounceEnd(MaterialOffEvent&, EffectNode& vehicle) {
    // Must be the key that AnnounceBegin uses, because ShaderOverrideSet matches starts and ends
    // by it.
    KeyedFlagEventVariant isOver(SceneConstants::EffectKeys[5]);
    ScheduleEventOnNode(isOver, vehicle);
  }

  /// Ends other fades, and restores the shaders. Skips wrecks, because their materials have other shaders.
  void SendFirstState(MaterialOffEvent&, WholeNode& vehicle,
                      Joined<VehicleGroupComponent, NodeList<TurretNode>> turrets) {
    // The hull's event comes first, because it clears the override keys; the turret gets the base
    // shader back only when none are left.
    ScheduleEventOfTypeOnNode<MaterialArrayChangedEvent>(vehicle);
    for (TurretNode& turret : turrets) ScheduleEventOfTypeOnNode<MaterialArrayChangedEvent>(turret);
  }
  void SendSecondState(MaterialFadingInEvent&, EffectNode& vehicle) {
    ScheduleEventOfTypeOnNode<EffectMaterialStartedEvent>(vehicle);
  }

  void SwitchToOff(MaterialOffEvent&, StateNode& node) { node.States->Machine.ChangeState<OffNode>(); }
  void SwitchToOn(MaterialOnEvent&, StateNode& node) { node.States->Machine.ChangeState<OnNode>(); }
  void SwitchToFadingIn(MaterialFadingInEvent&, StateNode& node) { node.States->Machine.ChangeState<FadingInNode>(); }
  void SwitchToFadingOut(MaterialFadingOutEvent&, StateNode& node) {
    node.States->Machine.ChangeState<FadingOutNode>();
  }

 private:
  void AnnounceBegin(SwitchedNode& vehicle) {
    KeyedFlagEvent begins(SceneConstants::EffectKeys[5]);
    ScheduleEventOnNode(begins, vehicle);
  }
  void BeginFadeIn(SwitchedNode& vehicle) {
    AnnounceBegin(vehicle);
    // Looked up again here, since PlainMaterialEffect can be added after the setup.
    if (vehicle.Entity->HasComponentOf<PlainMaterialEffect>()) vehicle.Effect->MaxSecondValue = 0;
    vehicle.Effect->StartFadeIn();
  }
  static void SetUp(HullNode& hull, TurretNode& turret) {
    IEntity& entity = *hull.Entity;
    // The states must exist before SetOff below, whose MaterialOffEvent makes SwitchToOff change
    // to OffNode.
    entity.AddComponentOf<MaterialEffectStateComponent>([](auto& states) {
      states.Machine.template AddState<OffNode>();
      states.Machine.template AddState<OnNode>();
      states.Machine.template AddState<FadingInNode>();
      states.Machine.template AddState<FadingOutNode>();
    });
    hull.Effect->Setup(entity, entity.HasComponentOf<PlainMaterialEffect>(),
                       {hull.Part->Renderer, turret.Part->Renderer});
    hull.Effect->SetOff();
    // Added last, because it completes ReadyNode and SwitchedNode: a MaterialEffectOn that came
    // earlier can start its fade now that the materials are collected.
    entity.AddComponentOf<MaterialEffectReady>();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, StagedMaterialAnimationSystem);

}  // namespace game
