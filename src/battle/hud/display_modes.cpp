/*
 * Lets the player step through the display modes of the battle by key. The current mode is kept in
 * a component on the entity of the HudObjectGroup; Init and Poll only schedule an event, and Apply
 * alone stores the new mode and switches the groups. The companion of the scores works apart from
 * this and copies their visibility in each frame.
 */
#include "battle/hud/display_modes.h"

#include "battle/hud/battle_status.h"
#include "battle/input/input_service.h"
#include "framework/system.h"

namespace game {

// Only makes the group transparent. Its objects stay active and their scripts go on running,
// unlike with SetObjectActive.
void HudDisplayModes::SetAlpha(CanvasGroup& group, bool isVisible) { group.Alpha = isVisible ? 1 : 0; }
void HudDisplayModes::SetGroupVisible(const Component& group, bool isVisible) {
  SetAlpha(*group.GetComponent<CanvasGroup>(), isVisible);
}

void HudScoresCompanion::LateUpdate() {
  // The search includes inactive objects, so the scores are found even while they are hidden. It
  // repeats in each frame until it succeeds.
  if (!scores) scores = GetTransform()->Root()->GetComponentInChildren<HudTeamValues>(true);
  const bool areShown = scores && scores->GetGameObject()->ActiveInHierarchy();
  // Changes the alpha instead of deactivating the object, because an inactive object would get no
  // LateUpdate and could not show itself again.
  GetComponent<CanvasGroup>()->Alpha = areShown ? scores->GetComponentInParent<CanvasGroup>()->Alpha : 0;
}

namespace {

class HudDisplayModeSystem : public EntityLookup {
 public:
  struct ObjectsNode : Node {
    Has<HudObjectGroup> Objects;
  };
  struct ModeNode : ObjectsNode {
    Has<HudDisplayModeComponent> State;
  };
  struct FadedNode : Node {
    Has<HudFadedGroup> Group;
  };
  struct OptionalGroupNode : Node {
    Has<HudOptionalGroup> Group;
  };

  HudDisplayModeSystem() {
    On<&HudDisplayModeSystem::Init>();
    On<&HudDisplayModeSystem::Poll>();
    On<&HudDisplayModeSystem::Apply>();
  }

  void Init(ComponentAddedEvent&, ObjectsNode& display) {
    // Must come before the event, since Apply needs the component. The event has the default mode
    // 0, which shows everything.
    display.Entity->AddComponentOf<HudDisplayModeComponent>();
    ScheduleEventOfTypeOnNode<HudDisplayModeEvent>(display);
  }
  void Poll(FrameEvent&, ModeNode& display) {
    if (!Input->IsActionTriggered("DisplayMode")) return;  // also false while the player types
    HudDisplayModeEvent event;
    event.Mode = HudDisplayModes::NextMode(display.State->Mode);
    ScheduleEventOnNode(event, display);
  }
  void Apply(HudDisplayModeEvent& event, ModeNode& display, All<FadedNode> faded,
             All<Optional<OptionalGroupNode>> more) {
    int mode = display.State->Mode = event.Mode;
    bool isWhole = mode == 0 || mode == 1;
    // The optional group can be missing; the faded group is required, and without it no mode is
    // applied.
    if (more) HudDisplayModes::SetGroupVisible(*more->Group, mode == 0);
    HudDisplayModes::SetGroupVisible(*faded->Group, isWhole || mode == 2);
    // In mode 2 the faded group stays visible, but this object within it goes.
    HudDisplayModes::SetObjectActive(*faded->Group->Object, isWhole);
    HudDisplayModes::SetObjectActive(*display.Objects->Third, isWhole);
    HudDisplayModes::SetObjectActive(*display.Objects->First, isWhole || mode == 3);
    HudDisplayModes::SetObjectActive(*display.Objects->Second, isWhole || mode == 3);
  }

 private:
  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, HudDisplayModeSystem);

}  // namespace game
