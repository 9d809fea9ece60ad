/*
 * Turns the health of the player's own vehicle into a damage effect on the screen and reverb in
 * the sounds. For the picture, events mostly set a target only, and `Step` moves the shown value
 * towards it in each frame. `Clear` sets both at once where a fade would show the state of an
 * earlier life. The reverb system listens to the same vehicle events, but compares the health with
 * a threshold and blends in or out. Both depend on the same option, which they read when the
 * camera or the sound entity appears.
 */
#include "fx/screen/damage_screen.h"

#include "audio/surroundings/reverb_blend.h"
#include "battle/camera/camera_component.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "platform/graphics/drawing.h"
#include "platform/graphics/shader.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/edge_shade.h"
#include "ui/looks/ui_surface.h"

namespace game {

REGISTER(DamageScreenSettings);

// Declares the property under the same text that `SetValue` writes to, so the two cannot drift
// apart.
static const std::string DamageShader =
    Shader::Define({.Name = "DamageScreen", .Properties = {{DamageScreen::PropertyText, PropertyKind::Range, 0}}});

void DamageScreenSettings::Equip(GameObject& camera) {
  camera.AddComponent<DamageScreenSettings>()->MaterialTemplate = New<Material>(Shader::Find(DamageShader));
}

void DamageScreen::Init(const Ref<platform::Material>& original) {
  // A copy of its own, so that `SetValue` does not change the template in the settings.
  Material = Object::Instantiate(original);
  GameObject::Create("DamageEdge", [&](GameObject& canvas) {
    canvas.AddComponent<Canvas>()->SortingOrder = -2;  // behind the battle's display
    edge = Ui::Add<EdgeShade>(canvas, "Edge");
    edge->RaycastTarget = false;
  });
  // Comes last, because it writes to both the material and the edge.
  SetValue(0);
}
void DamageScreen::SetValue(float value) {
  Value = value;
  // The shader gets a percentage, while the edge's opacity grows with the square, so light damage
  // hardly shows there. A value of 0.5 gives 50 and an opacity of 0.175; a value of 1 gives 100
  // and 0.7.
  Material->SetFloat(PropertyName, Mathf::Clamp01(value) * 100);
  const Color& red = UiSurface::Foe;
  edge->SetColor({red.R, red.G, red.B, 0.7f * Value * Value});
}
void DamageScreen::OnDestroy() {
  // The edge is on a separate canvas object, which would outlive the camera. Its root is that
  // canvas. There is no edge if `Init` has not run.
  if (edge) Destroy(edge->GetTransform()->Root()->GetGameObject());
}
void DamageScreen::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  Graphics::Blit(source, destination, Material);
}

namespace {

struct ConditionNode : Node {
  Has<HealthComponent> Health;
  Has<HealthRangeComponent> Full;
  Has<DriveInputComponent> IsOwn;

  /// 0 while the full health is unknown.
  float Fraction() const { return Full->Value > 0 ? Mathf::Clamp01(Health->Value / Full->Value) : 0; }
  // Tells an unknown full health from a health of zero, since `Fraction` returns 0 for both.
  bool IsKnown() const { return Full->Value > 0; }
  bool IsWreck() const { return Entity->HasComponentOf<DestroyedComponent>(); }
};
struct OwnNode : Node {
  Has<DriveInputComponent> IsOwn;
};
struct WreckNode : OwnNode {
  Has<DestroyedComponent> IsDestroyed;
};
struct DrivingNode : OwnNode {
  Has<ControlEnabledComponent> Drives;
};
struct OptionsNode : Node {
  Has<ScreenEffectOptions> Options;
};

/// Shows the damage of the player's own vehicle on the whole screen.
class DamageScreenSystem : public EntityLookup {
 public:
  struct CameraNode : Node {
    Has<CameraComponent> View;
    Has<DamageScreenSettings> Settings;
  };
  // Matches only after `Create` has added the component, so with the option off there is no screen
  // for the other handlers to change.
  struct ScreenNode : Node {
    Has<DamageScreenComponent> Damage;
    Has<DamageScreenSettings> Settings;
  };
  DamageScreenSystem() {
    On<&DamageScreenSystem::Create>();
    On<&DamageScreenSystem::UpdateTarget>();
    On<&DamageScreenSystem::Step>();
    On<&DamageScreenSystem::ClearTarget>();
    On<&DamageScreenSystem::ClearWhenBack>();
    On<&DamageScreenSystem::ClearWhenDriving>();
    On<&DamageScreenSystem::ClearWhenGone>();
  }

  void Create(ComponentAddedEvent&, CameraNode& camera, All<OptionsNode> options) {
    if (!options->Options->ScreenEffectEnabled) return;
    Ref<DamageScreen> screen = camera.View->Camera->GetGameObject()->AddComponent<DamageScreen>();
    screen->Init(camera.Settings->MaterialTemplate);
    // Added after `Init`, so whoever finds this component gets a screen that already has its
    // material and edge.
    camera.Entity->AddComponentOf<DamageScreenComponent>([&](auto& damage) { damage.Screen = screen; });
  }
  // Also runs when the vehicle's components are added, so one that arrives damaged is shown
  // without waiting for the next change of health.
  void UpdateTarget(AnyOf<HealthChangedEvent, ComponentAddedEvent>, ConditionNode& vehicle, All<ScreenNode> screen) {
    ShowCondition(vehicle, *screen);
  }
  void Step(FrameEvent& event, ScreenNode& screen) {
    DamageScreen& shown = *screen.Damage->Screen;
    float target = screen.Damage->Target, away = target - shown.Value;
    if (std::fabs(away) <= 0.0001f) return;
    float way = screen.Settings->Speed * event.DeltaTime;
    // A constant speed that stops exactly at the target. With a speed of 2 and a frame of 0.02 s,
    // the value changes by 0.04, so the way from 0 to 1 takes half a second.
    shown.SetValue(away > 0 ? std::min(target, shown.Value + way) : std::max(target, shown.Value - way));
  }

  // Only the target changes, so the picture fades out after the destruction instead of vanishing.
  void ClearTarget(ComponentAddedEvent&, WreckNode&, All<ScreenNode> screen) { screen->Damage->Target = 0; }
  void ClearWhenBack(ComponentRemovedEvent&, WreckNode&, All<ScreenNode> screen) { Clear(*screen); }
  // Starts from an empty picture and lets the current damage fade in. The health is optional here,
  // because the player can get control before the vehicle has all of those components.
  void ClearWhenDriving(ComponentAddedEvent&, DrivingNode&, Self<Optional<ConditionNode>> vehicle,
                        All<ScreenNode> screen) {
    Clear(*screen);
    if (vehicle) ShowCondition(*vehicle, *screen);
  }
  void ClearWhenGone(ComponentRemovedEvent&, OwnNode&, All<ScreenNode> screen) { Clear(*screen); }

 private:
  static void ShowCondition(const ConditionNode& vehicle, ScreenNode& screen) {
    // With an unknown full health the last target stays. Otherwise the target is the lost share:
    // 30 of 100 health gives 0.7, and a wreck gives 0.
    if (vehicle.IsKnown()) screen.Damage->Target = vehicle.IsWreck() ? 0 : 1 - vehicle.Fraction();
  }
  static void Clear(ScreenNode& screen) {
    // The target must go too, or `Step` would bring the old damage back in the next frames.
    screen.Damage->Target = 0;
    screen.Damage->Screen->SetValue(0);
  }
};

/// Adds reverb to the sounds when the player's own vehicle is nearly destroyed.
class ConditionReverbSystem : public EntityLookup {
 public:
  struct SoundNode : Node {
    Has<ReverbBlend> Reverb;
  };
  struct WantedNode : SoundNode {
    Has<ConditionSoundOn> IsWanted;
  };
  ConditionReverbSystem() {
    On<&ConditionReverbSystem::ApplyOption>();
    On<&ConditionReverbSystem::Follow>();
    On<&ConditionReverbSystem::BlendOut>();
    On<&ConditionReverbSystem::BlendOutWhenBack>();
    On<&ConditionReverbSystem::FollowWhenDriving>();
    On<&ConditionReverbSystem::Reset>();
  }

  void ApplyOption(ComponentAddedEvent&, SoundNode& sound, All<OptionsNode> options) {
    // The marker stands for the option: the other handlers ask for `WantedNode`, so they need no
    // check of their own.
    if (options->Options->ScreenEffectEnabled) sound.Entity->AddComponentIfAbsent<ConditionSoundOn>();
  }
  void Follow(AnyOf<HealthChangedEvent, ComponentAddedEvent>, ConditionNode& vehicle, Self<WantedNode> sound) {
    if (!vehicle.IsKnown()) return;
    // A fraction equal to the threshold already counts as low and blends the reverb in.
    if (vehicle.IsWreck() || vehicle.Fraction() > sound->Reverb->Threshold) {
      sound->Reverb->BlendOut();
    } else {
      sound->Reverb->BlendIn();
    }
  }
  void BlendOut(ComponentAddedEvent&, WreckNode&, Self<WantedNode> sound) { sound->Reverb->BlendOut(); }
  void BlendOutWhenBack(ComponentRemovedEvent&, WreckNode&, Self<WantedNode> sound) { sound->Reverb->BlendOut(); }
  void FollowWhenDriving(ComponentAddedEvent& event, DrivingNode&, Self<ConditionNode> vehicle,
                         Self<WantedNode> sound) {
    // Uses the same decision as a change of health, so the reverb fits the vehicle's state as soon
    // as the player has control.
    Follow(event, *vehicle, sound);
  }
  void Reset(ComponentRemovedEvent&, OwnNode&, Self<WantedNode> sound) { sound->Reverb->Reset(); }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, DamageScreenSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, ConditionReverbSystem);

}  // namespace game
