/*
 * Drives a device's effect and shows its result on vehicles and their markers, through three
 * systems that work together only by way of components. The first turns components and signals on
 * the device into calls on GlobalShaderEffect, and turns the events that come back into states of
 * a machine. The second reacts to RevealedMarker on a hull: it sets up override renderers, adds
 * OverridePairReady to show them and removes it to hide them. The third reacts to the same marker
 * by pinning the screen markers of opponents.
 */
#include "fx/vehicle_model/world/world_effect.h"

#include "battle/hud/markers/follower_content.h"
#include "battle/hud/markers/followers.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/module_activation.h"
#include "framework/scene/ready_systems.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/renderer_fade.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "fx/vehicle_model/world/global_effect.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/paint_shader.h"

namespace game {

REGISTER(GlobalShaderEffect);
REGISTER(SingleMaterialOverride);
REGISTER(RevealColour);
REGISTER(RevealColours);
REGISTER(WorldEffectOn);
REGISTER(WorldEffectEnding);
REGISTER(RevealedMarker);
REGISTER(WorldEffectOffState);
REGISTER(WorldEffectAppearingState);
REGISTER(WorldEffectFullState);
REGISTER(WorldEffectPulsingState);
REGISTER(WorldEffectVanishingState);

namespace {

// These five nodes serve as the states of the device's machine. Initialise registers them and the
// relays name them by class, so a new state has to be added in both places.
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
  // WorldEffectReady gates the calls into the effect. A device that gets WorldEffectOn before its
  // scene object completes SwitchedNode only when Initialise adds this component, so Begin does
  // not reach an effect before Init.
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

  // The order matters. The states are registered before Init, so the relays already find a filled
  // machine if the effect reports a state from then on. WorldEffectReady comes last, because it
  // opens the handlers that start, pulse or end the effect.
  void Initialise(ComponentAddedEvent&, NewNode& device) {
    device.Entity->AddComponentOf<GlobalEffectStateComponent>([](auto& states) {
      states.Machine.template AddState<OffNode>();
      states.Machine.template AddState<AppearingNode>();
      states.Machine.template AddState<FullNode>();
      states.Machine.template AddState<PulsingNode>();
      states.Machine.template AddState<VanishingNode>();
    });
    device.Effect->Init(*device.Entity, device.Centre->GameObject->GetTransform());
    device.Entity->AddComponentOf<WorldEffectReady>();
  }

  // Three triggers lead to Begin: the component from the server, an activation and a delayed
  // action. More than one can occur for the same device, and nothing here filters out the second
  // call.
  void Begin(ComponentAddedEvent&, SwitchedNode& device) { device.Effect->Begin(); }
  void BeginByActivation(ActivationSignal&, ReadyNode& device) { device.Effect->Begin(); }
  void BeginByAction(DelayedActionSignal&, ReadyNode& device) { device.Effect->Begin(); }
  void Pulse(ComponentAddedEvent&, EndingNode& device) { device.Effect->StartPulse(); }
  void PulseByActivation(ActivationPairSignal&, ReadyNode& device) { device.Effect->StartPulse(); }
  // StartVanish can also be called repeatedly in one run, for example when WorldEffectOn is
  // removed first, WorldEffectEnding later, and the device is then destroyed.
  void Vanish(ComponentRemovedEvent&, SwitchedNode& device) { device.Effect->StartVanish(); }
  void VanishAtEnd(ComponentRemovedEvent&, EndingNode& device) { device.Effect->StartVanish(); }
  void VanishWithDevice(ComponentAddedEvent&, DestroyedNode& device) { device.Effect->StartVanish(); }

  // The relays only schedule a ChangeStateEvent on the same device. SwitchState is the one place
  // that changes the machine, so a change requested by another sender takes the same path.
  void RelayOff(GlobalEffectOffEvent&, StateNode& device) { Change<OffNode>(device); }
  void RelayAppear(GlobalEffectAppearEvent&, StateNode& device) { Change<AppearingNode>(device); }
  void RelayFull(GlobalEffectFullEvent&, StateNode& device) { Change<FullNode>(device); }
  void RelayPulse(GlobalEffectPulseEvent&, StateNode& device) { Change<PulsingNode>(device); }
  void RelayVanish(GlobalEffectVanishEvent&, StateNode& device) { Change<VanishingNode>(device); }
  void SwitchState(ChangeStateEvent& event, StateNode& device) { device.States->Machine.ChangeState(event.State); }

 private:
  template <class State>
  void Change(StateNode& device) {
    // The event carries the class of the node, not an instance, and this must be one of the
    // classes passed to AddState.
    ChangeStateEvent change(ClassOf<State>());
    ScheduleEventOnNode(change, device);
  }
};

/// Shows revealed vehicles in one colour. While a part fades, its colour fades too.
class MaterialOverrideSystem : public EntityLookup {
 public:
  static inline const PropertyId ColourId = "_RevealColor";

  struct OverrideNode : Node {
    Has<SingleMaterialOverride> Override;
  };
  struct HullNode : OverrideNode {
    Has<RevealedMarker> IsRevealed;
  };
  struct CoveredHullNode : HullNode {
    Has<OverridePairReady> IsReady;
  };
  // Used only as a join condition: a handler that asks for WholeHull runs for a part only while
  // the hull of its vehicle is revealed and not destroyed.
  struct WholeHullNode : HullNode {
    Lacks<DestroyedComponent> IsWhole;
  };
  // Hull and gun both carry an override and belong to the same vehicle group. The missing
  // RevealedMarker is what tells the gun from its revealed hull.
  struct TurretNode : OverrideNode {
    Lacks<RevealedMarker> IsNoVehicle;
  };
  struct ReadyNode : OverrideNode {
    Has<OverridePairReady> IsReady;
  };
  struct LookNode : ReadyNode {
    Has<RendererComponent> Part;
  };
  struct FadingNode : ReadyNode {
    Has<RendererFadeComponent> Fade;
  };
  struct WreckNode : ReadyNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct ColourNode : Node {
    Has<RevealColour> Colour;
  };
  struct ColoursNode : Node {
    Has<RevealColours> Colours;
  };
  struct PersonNode : Node {
    Has<DriveInputComponent> Driver;
  };
  using WholeHull = Joined<VehicleGroupComponent, WholeHullNode>;
  using Turret = Each<Joined<VehicleGroupComponent, TurretNode>>;
  using Turrets = Joined<VehicleGroupComponent, NodeList<TurretNode>>;  // a gun may be missing for a moment

  MaterialOverrideSystem() {
    On<&MaterialOverrideSystem::ColourFromHolder>();
    On<&MaterialOverrideSystem::ColourByRelation>();
    On<&MaterialOverrideSystem::CoverNewTurret>();
    On<&MaterialOverrideSystem::ShowOverride>();
    On<&MaterialOverrideSystem::HideOverride>();
    On<&MaterialOverrideSystem::EndReveal>();
    On<&MaterialOverrideSystem::HideAndClear>();
    On<&MaterialOverrideSystem::ShowAgain>();
    On<&MaterialOverrideSystem::FullValueWhenVisible>();
    On<&MaterialOverrideSystem::HalfValue>();
    On<&MaterialOverrideSystem::ValueWhenFadeStarts>();
    On<&MaterialOverrideSystem::ValueOfFade>();
  }

  // If there are several devices, the colour of the first one is used.
  void ColourFromHolder(ComponentAddedEvent&, HullNode& hull, Turrets turrets, All<NodeList<ColourNode>> devices) {
    // Without such a device the hull stays uncovered by this handler, but ColourByRelation may
    // still cover it from its own kind of device.
    if (!devices.empty()) SetColour(hull, turrets, devices[0].Colour->Color);
  }
  // The entity with DriveInputComponent is the player's own vehicle. It gets `Own`, and other
  // vehicles get `Other`, teammates included. If both kinds of device exist, both handlers write
  // to the same material and the later one decides the colour.
  void ColourByRelation(ComponentAddedEvent&, HullNode& hull, Turrets turrets, All<PersonNode> person,
                        All<NodeList<ColoursNode>> devices) {
    if (devices.empty()) return;
    const RevealColours& colours = *devices[0].Colours;
    SetColour(hull, turrets, *hull.Entity == *person->Entity ? colours.Own : colours.Other);
  }
  /// Covers the turret of a gun that is replaced while the vehicle is revealed.
  void CoverNewTurret(ComponentAddedEvent&, TurretNode& turret, Joined<VehicleGroupComponent, CoveredHullNode> hull) {
    // The value is read before pairing and written back after it. If the hull is at 0.5 because it
    // is half visible, it is still at 0.5 once the new turret is set up.
    const float value = hull->Override->OverrideMaterial->GetFloat(PaintShaderIds::EffectFloat);
    PairOverrides(*hull, turret);
    hull->Override->SetValue(value);
    // ShowOverride makes a part visible as soon as it is ready, without looking at the hull. The
    // turret of a wreck has to stay hidden, as in HideAndClear, so the hull decides here.
    turret.Override->SetVisible(!hull->Entity->HasComponentOf<DestroyedComponent>());
  }
  // OverridePairReady acts as the switch for visibility: adding it shows the part and removing it
  // hides the part. The methods that begin or end a reveal therefore only add or remove the
  // component.
  void ShowOverride(ComponentAddedEvent&, ReadyNode& part) { part.Override->SetVisible(true); }
  void HideOverride(ComponentRemovedEvent&, ReadyNode& part) {
    // The component also goes away together with its entity, when the renderer may already be
    // gone.
    if (part.Override->OverrideRenderer) part.Override->SetVisible(false);
  }
  void EndReveal(ComponentRemovedEvent&, HullNode& hull, Turrets turrets) {
    // Either part may lack the component: the hull if no device supplied a colour, a turret if it
    // was never paired. HideOverride does the actual hiding.
    hull.Entity->RemoveComponentIfPresent<OverridePairReady>();
    for (TurretNode& turret : turrets) turret.Entity->RemoveComponentIfPresent<OverridePairReady>();
  }
  void HideAndClear(ComponentAddedEvent&, WreckNode& hull, Turret turret) {
    // Only the turret's renderer is switched off. The hull's override stays enabled, and the value
    // 0 takes its colour away.
    if (turret->Override->OverrideRenderer) turret->Override->SetVisible(false);
    hull.Override->SetValue(0);
  }
  void ShowAgain(ComponentRemovedEvent&, WreckNode& hull, Turret turret) {
    // Without a turret renderer the method ends here, so the hull's value is left unchanged too.
    if (!turret->Override->OverrideRenderer) return;
    turret->Override->SetVisible(true);
    // The value was set to 0 by HideAndClear and has to be restored by hand. A vehicle that
    // returns as a ghost starts at the half value, others at the full one.
    const bool isGhost = hull.Entity->HasComponentOf<GhostComponent>();
    hull.Override->SetValue(isGhost ? SceneConstants::HalfValue : SceneConstants::FullValue);
  }

  void FullValueWhenVisible(RendererFullEvent&, LookNode& part) {
    // A part whose own renderer is disabled is skipped, so that its colour does not appear where
    // no vehicle is visible.
    if (part.Part->Renderer->Enabled) part.Override->SetValue(SceneConstants::FullValue);
  }
  void HalfValue(EffectMaterialStartedEvent&, ReadyNode& part) { part.Override->SetValue(SceneConstants::HalfValue); }
  // Skips wrecks, because their colour was removed and must not reappear while they fade.
  void ValueWhenFadeStarts(RendererFadeStartedEvent&, FadingNode& part, WholeHull) {
    part.Override->SetValue(part.Fade->Value);
  }
  // Follows the fade frame by frame. When RendererFadeComponent is removed, the last value stays
  // until another handler writes a new one.
  void ValueOfFade(FrameEvent&, FadingNode& part, WholeHull) { part.Override->SetValue(part.Fade->Value); }

 private:
  static void SetColour(HullNode& hull, const Turrets& turrets, const Color& colour) {
    // Both colour handlers can arrive here for one reveal, so Setup runs only the first time. It
    // must precede the component, which triggers ShowOverride, and the loop below, which passes
    // the hull's material on.
    if (!hull.Entity->HasComponentOf<OverridePairReady>()) {
      hull.Override->Setup();
      hull.Entity->AddComponentOf<OverridePairReady>();
    }
    for (TurretNode& turret : turrets) PairOverrides(hull, turret);
    // Runs even if the hull was already covered, so a second device can still change the colour.
    hull.Override->OverrideMaterial->SetColor(ColourId, colour);
  }
  static void PairOverrides(HullNode& hull, TurretNode& turret) {
    // Already covered, because devices of both kinds reveal the vehicle.
    if (turret.Entity->HasComponentOf<OverridePairReady>()) return;
    // The turret is set up with the hull's material, which is why SetColour writes the colour to
    // that one material only.
    turret.Override->Setup(hull.Override->OverrideMaterial);
    turret.Entity->AddComponentOf<OverridePairReady>();
  }
};

/// Shows the markers of revealed opponents from any distance, together with their health.
class RevealedFollowerSystem : public EntityLookup {
 public:
  // Guns carry an override as well. Lacking WeaponPartsComponent keeps them out, so a vehicle is
  // handled once, through its hull.
  struct VehicleNode : Node {
    Has<SingleMaterialOverride> Override;
    Has<TeamGroupComponent> Team;
    Lacks<WeaponPartsComponent> IsNoWeapon;
  };
  struct RevealedNode : VehicleNode {
    Has<RevealedMarker> IsRevealed;
  };
  struct MarkerNode : Node {
    Has<ScreenFollower> Follower;
    Has<FollowerContent> Content;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  using Marker = Joined<VehicleGroupComponent, MarkerNode>;

  RevealedFollowerSystem() {
    On<&RevealedFollowerSystem::SetUpMarker>();
    On<&RevealedFollowerSystem::MarkerToFront>();
    On<&RevealedFollowerSystem::MarkerToBack>();
    On<&RevealedFollowerSystem::ResetMarker>();
  }

  void SetUpMarker(ComponentAddedEvent&, MarkerNode& marker, Joined<VehicleGroupComponent, VehicleNode> vehicle,
                   All<OwnNode> own) {
    // A vehicle that is already revealed is left out, because its health must not be moved behind
    // other markers.
    if (!vehicle->Entity->HasComponentOf<RevealedMarker>() && IsOpponent(*vehicle, *own)) {
      marker.Content->Health->SendToBack();
    }
  }
  void MarkerToFront(ComponentAddedEvent&, RevealedNode& vehicle, Marker marker, All<OwnNode> own) {
    if (!IsOpponent(vehicle, *own)) return;
    Pin(*marker);
    marker->Content->Health->BringToFront();
  }
  void MarkerToBack(ComponentRemovedEvent&, RevealedNode& vehicle, Marker marker, All<OwnNode> own) {
    if (!IsOpponent(vehicle, *own)) return;
    // Ends the pinning but leaves the alpha at 1, the value set by Pin.
    marker->Follower->Pinned = false;
    marker->Content->Health->SendToBack();
  }
  void ResetMarker(FollowerFocusEvent&, VehicleNode& vehicle, Marker marker) {
    // Unlike the handlers above, this one does not ask for an opponent: a focused teammate is
    // pinned too. Health stays in front only for vehicles that are revealed or have
    // StandoutMarker.
    if (!vehicle.Entity->HasComponentOf<RevealedMarker>() && !vehicle.Entity->HasComponentOf<StandoutMarker>()) {
      marker->Content->Health->SendToBack();
    }
    Pin(*marker);
  }

 private:
  static bool IsOpponent(const VehicleNode& vehicle, const OwnNode& own) {
    // The player's own vehicle shares its own team group, so it does not count as an opponent
    // either.
    return !vehicle.Entity->IsInSameGroup<TeamGroupComponent>(*own.Entity);
  }
  static void Pin(MarkerNode& marker) {
    // The alpha is set along with the pin, so that a marker that was partly faded becomes fully
    // visible.
    marker.Follower->SetAlpha(1);
    marker.Follower->Pinned = true;
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, GlobalEffectSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, MaterialOverrideSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, RevealedFollowerSystem);

}  // namespace game
