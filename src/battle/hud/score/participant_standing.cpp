/*
 * Builds the standing strip and the chat hint of the battle display, and keeps them current in
 * battles without sides. Changes of single participants are relayed to the battle as one kind of
 * event, and two handlers then compute the figures again from the full list of participants. They
 * write to different fields of the same `RatioText`, so their order does not matter. The start and
 * the end of the battle only switch the visibility of the parts.
 */
#include "battle/hud/score/participant_standing.h"

#include <algorithm>

#include "battle/hud/battle_status.h"
#include "battle/hud/display_modes.h"
#include "battle/hud/gauges/ratio_text.h"
#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/messages/own_keys_text.h"
#include "battle/hud/score/scores_as_time.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/mode_rules.h"
#include "model/battle/player.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/prefab_strip.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/formatted_value_label.h"

namespace game {

REGISTER(ParticipantCountComponent);
REGISTER(ParticipantCountChangedEvent);
REGISTER(ScoreLimitComponent);

// The overhang pushes the outer edges of both parts beyond the strip, while their shared inner
// edge stays in place. In the narrow layout, a strip 130.6 wide with an overhang of 20 gets parts
// that cover 170.6 in total.
void HudLayoutPresets::Apply(float size, float height, float overhang) {
  SizeTarget->SetPreferredWidth(size);
  GetComponent<RectTransform>()->SetAnchoredPosition({0, height});
  RightPart->SetOffsetMax({overhang, 0});
  LeftPart->SetOffsetMin({-overhang, 0});
}

namespace {

using FreeForAllNode = NodeWith<FreeForAllMarker>;

/// Shows the player's standing in battles without sides.
class HudStatusRelaySystem : public EntityLookup {
 public:
  struct StandingNode : Node {
    Has<StatusView> View;
    Has<HudLayoutPresets> Presets;
    Has<RatioText> Ratio;
  };
  struct RunningNode : HudNodes::Battle {
    Lacks<BattleWaitingComponent> HasBegun;
  };
  using ParticipantNode = NodeWith<ParticipantCountComponent>;
  struct OwnCountNode : ParticipantNode {
    Has<LocalPlayerComponent> IsLocal;
  };

  HudStatusRelaySystem() {
    On<&HudStatusRelaySystem::ShowStanding>();
    OnArrival<&HudStatusRelaySystem::HideStanding>(*this);
    On<&HudStatusRelaySystem::ShowNotice>();
    On<&HudStatusRelaySystem::HideNotice>();
    On<&HudStatusRelaySystem::HideNoticeOfRunning>();
    On<&HudStatusRelaySystem::Relay>();
    On<&HudStatusRelaySystem::RelayLater>();
    On<&HudStatusRelaySystem::CountOwn>();
    On<&HudStatusRelaySystem::CountParticipants>();
  }

  /// Shows the player's standing instead of the scores of the sides.
  void ShowStanding(ComponentAddedEvent&, StandingNode& standing, All<FreeForAllNode>, All<HudNodes::Display> display,
                    All<NodeWith<HudTeamValues>> scores, All<Optional<NodeWith<SurvivalModeMarker>>> survival) {
    // Hides the parent of each score text, so that whatever surrounds the text disappears with it.
    for (const Ref<Text>& score : {scores->Its->First, scores->Its->Second})
      score->GetTransform()->Parent()->GetGameObject()->SetActive(false);
    standing.View->GetGameObject()->SetActive(true);
    standing.View->PlaceCaption->SetActive(!survival);  // otherwise, the number counts the remaining players
    standing.Presets->ApplyNarrow();
    display->Panel->PlaceStatusUpper();
  }
  void HideStanding(EcsEvent&, HudNodes::EndedBattle&, All<StandingNode> standing) {
    standing->View->GetGameObject()->SetActive(false);
  }
  /// Shows the notice again, because the server can report the waiting time late.
  void ShowNotice(ComponentAddedEvent&, NodeWith<BattleWaitingComponent>&, All<NodeWith<StatusNotice>> notice) {
    notice->Its->GetGameObject()->SetActive(true);
  }
  void HideNotice(ComponentRemovedEvent&, NodeWith<BattleWaitingComponent>&, All<NodeWith<StatusNotice>> notice) {
    notice->Its->GetGameObject()->SetActive(false);
  }
  // For a display that becomes ready after the battle has begun. The waiting component is already
  // gone by then, so HideNotice gets no removal to react to.
  void HideNoticeOfRunning(DisplayReadyEvent&, RunningNode&, All<NodeWith<StatusNotice>> notice) {
    notice->Its->GetGameObject()->SetActive(false);
  }

  // The event goes to the battle and not to the participant, because the figures depend on all
  // participants together.
  void Relay(AnyOf<ComponentAddedEvent, DisplayReadyEvent, ParticipantCountChangedEvent>, ParticipantNode&,
             All<HudNodes::Battle> battle) {
    ScheduleEventOfTypeOnNode<ParticipantsChangedEvent>(*battle);
  }
  /// Counts with a delay, because a participant who leaves is still in the list.
  void RelayLater(ComponentRemovedEvent&, ParticipantNode&, All<HudNodes::Battle> battle) {
    // If one of 5 participants leaves, counting at once would still give 5. The scheduled event
    // finds 4.
    NewEventOfType<ParticipantsChangedEvent>().AttachNode(*battle).ScheduleDelayed(0);
  }

  /// Spectators see the standing of the leader.
  void CountOwn(ParticipantsChangedEvent&, HudNodes::Battle&, All<Optional<OwnCountNode>> own,
                All<NodeList<ParticipantNode>> participants, All<StandingNode> standing) {
    // Without participants, `max_element` would return the end iterator, which must not be
    // dereferenced. The strip then keeps its last values.
    if (participants.empty()) return;
    const auto score = [](const ParticipantNode& participant) { return participant.Its->Score; };
    // The player's own entry wins over a higher score of someone else. Among leaders with equal
    // scores, the first in the list is shown.
    const ParticipantNode& shown = own ? *own : *std::ranges::max_element(participants, {}, score);
    standing->Ratio->SetFirst(shown.Its->Present);
    standing->Ratio->SetLeft(shown.Its->Score);
  }
  // Without a score limit on the battle, the sum of all scores takes its place: scores of 3, 5 and
  // 2 give 10, while a limit of 20 gives 20 whatever the scores are.
  void CountParticipants(ParticipantsChangedEvent&, HudNodes::Battle&,
                         Self<Optional<NodeWith<ScoreLimitComponent>>> limit,
                         All<NodeList<ParticipantNode>> participants, All<StandingNode> standing) {
    std::int32_t sum = 0;
    // With a plain `+`, an overflow of the signed sum would be undefined.
    for (const ParticipantNode& participant : participants) sum = WrapAdd(sum, participant.Its->Score);
    standing->Ratio->SetRight(limit ? limit->Its->Score : sum);
    standing->Ratio->SetSecond(static_cast<int>(participants.size()));
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, HudStatusRelaySystem);

class HudListSystem : public EntityLookup {
 public:
  // `StatusView` narrows this to the strip made by BuildStanding, so other strips keep their items
  // when the battle ends.
  struct ListNode : Node {
    Has<PrefabStrip> List;
    Has<StatusView> IsOfStanding;
  };

  HudListSystem() { On<&HudListSystem::HideItems>(); }

  void HideItems(ComponentAddedEvent&, HudNodes::EndedBattle&, All<ListNode> list) {
    list->List->HideAll<FormattedValueLabel>();
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, HudListSystem);

// `StandingNode` needs the view, the presets and the ratio on one entity, so all of them are added
// to the strip itself. The references in them are filled in as the texts are created below.
void BuildStanding(GameObject& strip) {
  auto view = strip.AddComponent<StatusView>();
  strip.AddComponent<CounterTimeFormat>();
  strip.AddComponent<PrefabStrip>()->Container = HudPrefabs::Place(strip, {0.5f, 1}, {0, -37}, {172, 40});
  auto ratio = strip.AddComponent<RatioText>();
  auto presets = strip.AddComponent<HudLayoutPresets>();
  presets->SizeTarget = strip.AddComponent<LayoutElement>();
  // Makes a part of full height between two horizontal fractions of the strip. Both calls must use
  // the same inner fraction (0.39), or the parts would overlap or leave a gap.
  auto half = [&](std::string_view name, float from, float to) {
    GameObject& part = Ui::Area(strip, name, {from, 0}, {to, 1});
    HudPrefabs::MakeBox(part);
    return part.GetComponent<RectTransform>();
  };
  auto addTexts = [](const Ref<RectTransform>& part, const Ui::Build& build) {
    Ui::Row(*part->GetGameObject(), "Texts", [&](GameObject& texts) {
      const auto row = texts.GetComponent<HorizontalLayoutGroup>();
      row->SetSpacing(4);
      row->SetPadding({8, 8, 0, 0});  // long words must not touch the box
      // The texts keep their own widths, so that the caption and its number stay together in the
      // middle instead of spreading over the part.
      row->SetChildForceExpandWidth(false);
      row->SetChildAlignment(TextAnchor::MiddleCenter);
      build(texts);
      // Comes after `build`, because the texts must exist before they can be centred.
      HudPrefabs::CentreTexts(texts);
    });
  };
  presets->LeftPart = half("Left", 0, 0.39f);
  presets->RightPart = half("Right", 0.39f, 1);
  addTexts(presets->LeftPart, [&](GameObject& texts) {
    // Kept as an object of its own, so that ShowStanding can hide the caption and leave the number
    // visible.
    view->PlaceCaption = Ui::Note(texts, "Caption", "hudStandingPlace")->GetGameObject();
    ratio->FirstText = Ui::Note(texts, "Place");
  });
  addTexts(presets->RightPart, [&](GameObject& texts) {
    ratio->SecondText = Ui::Note(texts, "Score");
    ratio->SecondText->GetGameObject()->AddComponent<LayoutElement>();
    presets->NumberText = Ui::Note(texts, "Number");
    Ui::Note(texts, "Remainder", "hudStandingKills")->GetGameObject()->AddComponent<RemainderView>();
  });
  for (const auto& text : {ratio->FirstText, ratio->SecondText}) text->SetColor(UiSurface::Text);
  // Uses the same text as `HudLayoutPresets::SetNumber`, so both write to one place.
  strip.AddComponent<FormattedValueLabel>()->Label = presets->NumberText;
}

// Creates the parts for each battle, whatever its mode. The strip stays hidden until ShowStanding
// finds a battle without sides, and the hint carries the `StatusNotice` that the notice handlers
// switch.
void BuildStatus(GameObject& screen) {
  Ui::Child(screen, "Standing", [](GameObject& holder) {
    Ui::OwnEntity(holder);
    Ui::Child(holder, "Place", [](GameObject& place) {
      place.AddComponent<HudScoresCompanion>();
      // The narrow layout moves the strip down by 37, next to the clock.
      HudPrefabs::Place(place, {0.5f, 1}, {-202, 5}, {212, 40});
      Ui::Hidden(place, "Strip", &BuildStanding);
    });
    Ui::Child(holder, "ChatHint", [](GameObject& hint) {
      HudAreas().ChatHint.Place(hint);
      HudPrefabs::MakePanel(hint);
      GameObject& text = *Ui::Note(hint, "Text", "hudChatHint")->GetGameObject();
      Ui::Inset(text, Gap::Inside, Gap::Inside);
      text.AddComponent<OwnKeysText>();
      hint.AddComponent<StatusNotice>();
    });
  });
}
// Initialising this constant is what registers the builder with the canvases.
const bool isPart = HudCanvases::OnScreen(&BuildStatus, 90);

}  // namespace
}  // namespace game
