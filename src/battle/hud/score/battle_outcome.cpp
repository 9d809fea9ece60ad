/*
 * Guides the player out of a battle and shows how it ended. Questions from the server, the leave
 * key and menu requests lead to one dialog; its confirmation puts a status text on the panel until
 * the local player is gone. When the battle has an outcome, the camera darkens, the panel and an
 * open dialog close, and one object shows the result through either a notice or a banner.
 * BuildOutcome creates that object, and both views write to the same label.
 */
#include "battle/hud/score/battle_outcome.h"

#include "battle/hud/confirm_dialog.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/messages/name_format.h"
#include "battle/hud/score/outcome_banner.h"
#include "battle/hud/toggled_overlay.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/groups.h"
#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/edge_shade.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_events.h"
#include "ui/text/localization.h"

namespace game {

REGISTER(OutcomeWinnerMarker);
REGISTER(ParticipantOutMarker);
REGISTER(SpecialCaseMarker);
REGISTER(LateJoinerMarker);
REGISTER(LeaveQuestionEvent);

// Starts the fade afresh each time. The edge lives on a canvas of its own, created here and
// destroyed in OnDisable, so it does not depend on the battle display.
void OutcomeCameraEffect::OnEnable() {
  passed = 0;
  GameObject::Create("OutcomeEdge", [&](GameObject& canvas) {
    canvas.AddComponent<Canvas>()->SortingOrder = -1;  // behind the display
    edge = Ui::Add<EdgeShade>(canvas, "Edge");
    // The shade must not catch pointer input meant for what lies beneath it.
    edge->RaycastTarget = false;
    edge->SetColor(Color::Clear);
  });
}
void OutcomeCameraEffect::Update() {
  // Stops writing the colour once the fade is over; a later change of `Strength` then has no
  // effect until the effect is enabled again.
  if (passed >= Seconds || !edge) return;
  passed += Time::DeltaTime();
  // Opacity is the product of strength and elapsed share. A strength of 3 ends at 0.75 and stands
  // at 0.375 after half a second. The clamp keeps the last step, which may pass the end, from
  // overshooting.
  edge->SetColor({0, 0, 0, Mathf::Clamp01(Strength / 4) * Mathf::Clamp01(passed / Seconds)});
}
void OutcomeCameraEffect::OnDisable() {
  // Destroys the root rather than the edge, because the canvas above it was created along with it.
  if (edge) Destroy(edge->GetTransform()->Root()->GetGameObject());
}

namespace {

/// Shows the result of the battle. Asks for confirmation if a player wants to leave before the end.
class BattleOutcomeSystem : public EntityLookup {
 public:
  using DialogNode = NodeWith<BattleConfirmDialog>;
  using PlayerNode = NodeWith<LocalPlayerComponent>;
  struct ParticipantNode : Node {
    Has<NameComponent> Name;
    Has<PlayerGroupComponent> Player;
  };
  using Participants = All<NodeList<ParticipantNode>>;

  BattleOutcomeSystem() {
    On<&BattleOutcomeSystem::Ask>();
    On<&BattleOutcomeSystem::AskByKey>();
    On<&BattleOutcomeSystem::AskBriefly>();
    On<&BattleOutcomeSystem::SayLeaving>();
    On<&BattleOutcomeSystem::ForgetLeaving>();
    On<&BattleOutcomeSystem::StartOutcomeCamera>();
    // Late, because other handlers of this event show the panel that this one hides.
    OnArrivalLate<&BattleOutcomeSystem::ShowBanner>(*this);
  }

  void Ask(LeaveQuestionEvent&, PlayerNode& player, All<HudNodes::Battle> battle, All<DialogNode> dialog,
           Participants participants) {
    // Spectators are sorted out first, as they have no side that OpponentsRemain could compare.
    const bool opponentsRemain = !IsSpectator(player) && OpponentsRemain(*battle, player, participants);
    dialog->Its->Show(*player.Entity, *battle->Entity, VariantFor(player), opponentsRemain, IsSpecialCase(player));
    // Comes after Show, so that the spectator's texts are the last ones written to the dialog.
    if (IsSpectator(player)) DropWarnings(*dialog);
  }
  // Runs each frame. The leave key opens no dialog while an overlay is open or BackOverride is
  // taken, so one press does not do two things.
  void AskByKey(FrameEvent&, DialogNode& dialog, All<PlayerNode> player, All<HudNodes::Battle> battle,
                All<NodeList<NodeWith<ToggledHudOverlay>>> overlays) {
    const bool closesOverlay =
        std::any_of(overlays.begin(), overlays.end(), [](auto& node) { return node.Its->IsOpen(); });
    if (Input->IsActionTriggered(InputActionNames::Leave) && !closesOverlay && !BackOverride::IsTaken())
      ShowShort(dialog, *player, *battle);
  }
  void AskBriefly(MenuEntityRequest&, All<DialogNode> dialog, All<PlayerNode> player, All<HudNodes::Battle> battle) {
    ShowShort(*dialog, *player, *battle);
  }

  /// Shows a text while the player waits for the server's answer.
  void SayLeaving(DialogConfirmedEvent&, PlayerNode&, All<HudNodes::Display> display) {
    display->Panel->PostStatus(Localization::Get("hudLeaving"), LeavingPriority);
  }
  // Clears by the same priority that SayLeaving posted with; the two must stay in step.
  void ForgetLeaving(ComponentRemovedEvent&, PlayerNode&, All<HudNodes::Display> display) {
    display->Panel->ClearStatus(LeavingPriority);
  }

  void StartOutcomeCamera(ComponentAddedEvent&, HudNodes::EndedBattle&) {
    const auto camera = Camera::Main();
    // A missing main camera or one without the effect is accepted, and the battle then ends
    // without darkening.
    if (auto effect = camera ? camera->GetComponent<OutcomeCameraEffect>() : nullptr) {
      // OnEnable does not read `Strength`, so it can be set afterwards; Update picks it up.
      effect->SetEnabled(true);
      effect->Strength = 3;
    }
  }

  void ShowBanner(EcsEvent&, HudNodes::EndedBattle& battle, All<HudNodes::Display> display,
                  All<NodeWith<OutcomeHolder>> holder, All<DialogNode> dialog, Participants participants) {
    display->Panel->Hide();
    if (dialog->Its->IsActiveAndEnabled()) dialog->Its->Close();  // leaving needs no confirmation any more
    const OutcomeRecord& outcome = *battle.Outcome;
    // Without details there is no result to show, but the panel and the dialog are closed by now.
    if (!outcome.Detail) return;
    // These two states are reported by the notice, which names a winner or says that there is
    // none. All other states go to the banner.
    if (outcome.State == 0 || outcome.State == 4) {
      auto notice = holder->Its->GetComponent<FadeInNotice>();
      const ParticipantNode* winner = Winner(participants);
      if (!winner) return notice->ShowFirstText();
      notice->ShowSecondText();
      // Follows ShowSecondText so that the label ends up with the text that contains the winner's
      // name.
      return notice->Label->SetContent(FormatText(notice->SecondText, HudNameFormat::PlainName(winner->Name->Name)));
    }
    auto banner = holder->Its->GetComponent<OutcomeBanner>();
    banner->HideExtra();
    if (outcome.Detail->Kind == 0) return banner->ShowResult0();
    // Kind 2 has its own result, and each remaining kind except 0 falls to ShowResult1.
    outcome.Detail->Kind == 2 ? banner->ShowResult2() : banner->ShowResult1();
  }

 private:
  static constexpr int LeavingPriority = 1000;  // higher than that of all other texts

  static std::uint8_t VariantFor(const Node& player) {
    return player.Entity->HasComponentOf<LateJoinerMarker>() ? 1 : 0;
  }
  static bool IsSpecialCase(const Node& player) { return player.Entity->HasComponentOf<SpecialCaseMarker>(); }
  /// A player who has lost the only vehicle still has a side.
  static bool IsSpectator(const Node& player) { return !player.Entity->HasComponentOf<TeamGroupComponent>(); }
  /// Asks for confirmation only during the battle, because leaving has no penalty after its end.
  void ShowShort(const DialogNode& dialog, const Node& player, const Node& battle) {
    // Once the outcome exists, the confirmation is sent at once, as if the player had agreed, and
    // SayLeaving reacts to it as usual. Before that, the dialog opens without the hint about
    // remaining opponents, unlike in Ask.
    if (battle.Entity->HasComponentOf<OutcomeRecord>())
      return ScheduleEventOfType<DialogConfirmedEvent>(*player.Entity);
    dialog.Its->Show(*player.Entity, *battle.Entity, VariantFor(player), false, IsSpecialCase(player));
    if (IsSpectator(player)) DropWarnings(dialog);
  }
  /// Removes the texts about what the player loses. A spectator has earned nothing.
  static void DropWarnings(const DialogNode& dialog) {
    dialog.Its->InfoText->GetGameObject()->SetActive(false);
    dialog.Its->HintText->SetContent(Localization::Get("hudLeaveHintSpectator"));
  }
  // Returns the first participant with the marker, or null if nobody has it. The pointer leads
  // into the given list and must not outlive it.
  static const ParticipantNode* Winner(const Participants& participants) {
    for (const ParticipantNode& participant : participants) {
      if (participant.Entity->HasComponentOf<OutcomeWinnerMarker>()) return &participant;
    }
    return nullptr;
  }
  // In a free-for-all, more than one participant is enough. In a team battle, someone outside the
  // player's side must still take part: with two opponents, one of them out, the result is true;
  // with both out, it is false. A battle with neither marker gives false.
  static bool OpponentsRemain(const Node& battle, const Node& player, const Participants& participants) {
    if (battle.Entity->HasComponentOf<FreeForAllMarker>()) return participants.size() > 1;
    return battle.Entity->HasComponentOf<TeamBattleMarker>() &&
           std::any_of(participants.begin(), participants.end(), [&](const Node& other) {
             return !player.Entity->IsInSameGroup<TeamGroupComponent>(*other.Entity) &&
                    !other.Entity->HasComponentOf<ParticipantOutMarker>();
           });
  }

  static inline Injected<IInputService> Input;
};
INSTALL("HudInstaller.RegisterSystems", 500, BattleOutcomeSystem);

// Supplies the notice with its texts. The second one is a template that ShowBanner fills with the
// winner's name.
class OutcomeNotice : public FadeInNotice {
 public:
  void Refresh() override {
    FirstText = Localization::Get("hudOutcomeNoWinner");
    SecondText = Localization::Get("hudOutcomeWinner");
  }
};

void BuildOutcome(GameObject& screen) {
  Ui::Child(screen, "Outcome", [](GameObject& object) {
    Ui::Place(object, {0.5f, 0.5f}, {0, 100}, {640, 80});
    HudPrefabs::MakeBox(object);
    // ShowBanner finds the object by this component and takes the notice and the banner from it,
    // so all three must stay on the same object.
    object.AddComponent<OutcomeHolder>();
    // Starts out transparent, so the empty box is not seen before there is a result.
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    object.AddComponent<Animator>()->Controller = PanelClips();
    auto banner = object.AddComponent<OutcomeBanner>();
    banner->ExtraObject = HudPrefabs::AddBox(object, "Frame")->GetGameObject();
    banner->ExtraObject->SetActive(false);
    // Evaluated from the right: the title is created first, then handed to the notice and to the
    // banner.
    banner->Label = object.AddComponent<OutcomeNotice>()->Label = Ui::Title(object, "Text");
    banner->Label->SetAlignment(TextAnchor::MiddleCenter);
    banner->Colors = {UiSurface::Text, UiSurface::Friend, UiSurface::Foe};
    banner->ResultKey0 = {"hudOutcomeDraw"};
    banner->ResultKey1 = {"hudOutcomeTeam1"};  // for spectators; SideColoursSystem has the texts for players
    banner->ResultKey2 = {"hudOutcomeTeam2"};
    Ui::OwnEntity(object);
  });
}
// Registration happens while this constant is initialized, so no other code has to call
// BuildOutcome by name.
const bool isPart = HudCanvases::OnScreen(&BuildOutcome, 100);

}  // namespace
}  // namespace game
