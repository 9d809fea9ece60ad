/*
 * Carries battle state from entities to the widgets of the battle display, and builds the strip
 * with the standing. A change among the participants becomes a ParticipantsChangedEvent on the
 * battle, and the two counting handlers then read all values afresh. Further systems gate the
 * message panel, turn scores into times and hide the strip's list items when a battle has ended.
 * Handlers find their widgets by the components that the builders at the end attach, so node types
 * and builders must change together.
 */
#include "battle/hud/hud_relays.h"

#include "battle/hud/confirm_dialog.h"
#include "battle/hud/gauges/ratio_text.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/hud/status_widgets.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/world/battle_progress.h"
#include "battle/world/player.h"
#include "framework/system.h"
#include "model/battle/mode_rules.h"
#include "platform/machine/input.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "services/boot/engine_access.h"
#include "services/loop/time_format.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/prefab_strip.h"
#include "ui/numbers/formatted_value_label.h"

namespace game {

REGISTER(StatusTextComponent);
REGISTER(ParticipantCountComponent);
REGISTER(ParticipantCountChangedEvent);
REGISTER(ScoreLimitComponent);

void TimedFillRelay::Start() {
  GetComponent<DownloadProgressSource>()->Progressed.AddListener(this, &TimedFillRelay::Pass);
}

// The GUI event serves as a filter for key presses, and the input service decides whether the
// action was triggered. After Detach, Entity is null and key presses are ignored.
void KeyActionRelay::OnGUI() {
  const GuiEvent* event = GuiEvent::Current();
  if (!Entity || !event || event->Type != EventType::KeyDown) return;
  if (Input->IsActionTriggered(CameraActions::Screenshot)) EngineAccess::SendEventToBoundEntity<KeyActionEvent>(Entity);
}

namespace {

using FreeForAllNode = HudNodes::Marked<FreeForAllMarker>;
using StatusNode = HudNodes::Marked<StatusTextComponent>;

/// The standing in battles without sides, and what the server puts on the status line.
class HudStatusRelaySystem : public EntityLookup {
 public:
  struct StandingNode : Node {
    Has<StatusView> View;
    Has<HudLayoutPresets> Presets;
    Has<RatioText> Ratio;
  };
  using ParticipantNode = HudNodes::Marked<ParticipantCountComponent>;
  // Narrows the participants to the local player. ParticipantNode matches him as well, so he is
  // part of the sum and the number of participants.
  struct OwnCountNode : ParticipantNode {
    Has<LocalPlayerComponent> IsLocal;
  };

  HudStatusRelaySystem() {
    On<&HudStatusRelaySystem::ShowStanding>();
    OnArrival<&HudStatusRelaySystem::HideStanding>(*this);
    OnArrival<&HudStatusRelaySystem::PostStatus>(*this);
    On<&HudStatusRelaySystem::HideNotice>();
    OnArrival<&HudStatusRelaySystem::Relay<EcsEvent>>(*this);
    On<&HudStatusRelaySystem::Relay<ParticipantCountChangedEvent>>();
    On<&HudStatusRelaySystem::RelayLater>();
    On<&HudStatusRelaySystem::CountOwn>();
    On<&HudStatusRelaySystem::CountParticipants>();
  }

  // The strip is built hidden. It becomes visible when the strip, an entity with FreeForAllMarker
  // and the display are all present.
  void ShowStanding(ComponentAddedEvent&, StandingNode& standing, All<FreeForAllNode>, All<HudNodes::Display> display) {
    standing.View->GetGameObject()->SetActive(true);
    standing.Presets->ApplyNarrow();
    display->Panel->PlaceStatusUpper();
  }
  void HideStanding(EcsEvent&, HudNodes::EndedBattle&, All<StandingNode> standing) {
    standing->View->GetGameObject()->SetActive(false);
  }
  void PostStatus(EcsEvent&, StatusNode& status, All<HudNodes::Display> display) {
    display->Panel->PostStatus(status.Mark->Text, 0);
  }
  void HideNotice(ComponentRemovedEvent&, HudNodes::Marked<BattleWaitingComponent>&,
                  All<HudNodes::Marked<StatusNotice>> notice) {
    notice->Mark->GetGameObject()->SetActive(false);
  }

  // One body serves two triggers: a participant appearing, and the server's notice of new values.
  // The event goes to the battle because the counting handlers listen there and look up the score
  // limit on the same entity.
  template <class E>
  void Relay(E&, ParticipantNode&, All<HudNodes::Battle> battle) {
    ScheduleEventOfTypeOnNode<ParticipantsChangedEvent>(*battle);
  }
  /// Who leaves still counts for the moment.
  void RelayLater(ComponentRemovedEvent&, ParticipantNode&, All<HudNodes::Battle> battle) {
    // A delay of zero postpones the count until the removal is over. When one of three
    // participants leaves, a count made at once would still find three.
    NewEventOfType<ParticipantsChangedEvent>().AttachNode(*battle).ScheduleDelayed(0);
  }

  void CountOwn(ParticipantsChangedEvent&, HudNodes::Battle&, All<OwnCountNode> own, All<StandingNode> standing) {
    standing->Ratio->SetFirst(own->Mark->Present);
    standing->Ratio->SetLeft(own->Mark->Score);
  }
  // With scores of 3, 5 and 4 and no limit, the right number is 12 and the second is 3. If the
  // battle has a ScoreLimitComponent of 20, the right number is 20 and the sum goes unused.
  void CountParticipants(ParticipantsChangedEvent&, HudNodes::Battle&,
                         Self<Optional<HudNodes::Marked<ScoreLimitComponent>>> limit,
                         All<NodeList<ParticipantNode>> participants, All<StandingNode> standing) {
    std::int32_t sum = 0;
    // Signed overflow is undefined in C++, so the sum wraps round explicitly.
    for (const ParticipantNode& participant : participants) sum = WrapAdd(sum, participant.Mark->Score);
    standing->Ratio->SetRight(limit ? limit->Mark->Score : sum);
    standing->Ratio->SetSecond(static_cast<int>(participants.size()));
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, HudStatusRelaySystem);

/// The panel of messages shows while the server has a status to tell, but not behind the dialog.
class HudMessageGateSystem : public EntityLookup {
 public:
  using Presenter = All<HudNodes::Marked<HudMessagePresenter>>;
  using AskedNode = HudNodes::Marked<DialogOpenMarker>;

  HudMessageGateSystem() {
    OnArrival<&HudMessageGateSystem::AddRequest>(*this);
    On<&HudMessageGateSystem::RemoveRequest>();
    On<&HudMessageGateSystem::AddBlock>();
    On<&HudMessageGateSystem::RemoveBlock>();
  }

  // The request follows the status and the block follows the dialog, each under its own key, so
  // neither pair of handlers needs to know whether the other condition holds.
  void AddRequest(EcsEvent&, StatusNode&, Presenter panel) { panel->Mark->AddRequest(RequestKey, false); }
  void RemoveRequest(ComponentRemovedEvent&, StatusNode&, Presenter panel) {
    panel->Mark->RemoveRequest(RequestKey, false);
  }
  void AddBlock(ComponentAddedEvent&, AskedNode&, Presenter panel) { panel->Mark->AddBlock(BlockKey, false); }
  void RemoveBlock(ComponentRemovedEvent&, AskedNode&, Presenter panel) { panel->Mark->RemoveBlock(BlockKey, false); }

 private:
  static constexpr std::string_view RequestKey = "Status", BlockKey = "LeaveDialog";
};
INSTALL("HudInstaller.RegisterSystems", 500, HudMessageGateSystem);

/// Where players collect time, their scores read as minutes and seconds.
class HudCounterFormatSystem : public EntityLookup {
 public:
  // One template for both kinds of number view. The strip carries RatioText, FormattedValueLabel
  // and CounterTimeFormat together, so in survival battles both format handlers apply to it.
  template <class View>
  struct TimeNode : Node {
    Has<View> Counter;
    Has<CounterTimeFormat> IsTime;
  };
  using SurvivalNode = HudNodes::Marked<SurvivalModeMarker>;

  HudCounterFormatSystem() {
    On<&HudCounterFormatSystem::FormatRatio>();
    On<&HudCounterFormatSystem::FormatLabel>();
    On<&HudCounterFormatSystem::HideRemainder>();
  }

  void FormatRatio(ComponentAddedEvent&, TimeNode<RatioText>& ratio, All<SurvivalNode>) {
    ratio.Counter->SetConverter(&TimeText::MinutesSeconds);
    ratio.Counter->SetFixedWidth(true);
  }
  void FormatLabel(ComponentAddedEvent&, TimeNode<FormattedValueLabel>& label, All<SurvivalNode>) {
    label.Counter->SetFormatter(&TimeText::MinutesSeconds);
  }
  void HideRemainder(ComponentAddedEvent&, HudNodes::Marked<RemainderView>& view, All<SurvivalNode>) {
    view.Mark->GetGameObject()->SetActive(false);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, HudCounterFormatSystem);

class HudListSystem : public EntityLookup {
 public:
  // StatusView limits the match to the strip of the standing; a PrefabStrip without it keeps its
  // items.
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

// The components share one object because the node types above match them together. The row of
// texts fills fields of the ratio and the presets, so these two are created before it.
void BuildStanding(GameObject& strip) {
  strip.AddComponent<StatusView>();
  strip.AddComponent<CounterTimeFormat>();
  strip.AddComponent<PrefabStrip>()->Container = Ui::Place(strip, {0.5f, 1}, {0, -70}, {400, 24});
  auto ratio = strip.AddComponent<RatioText>();
  auto presets = strip.AddComponent<HudLayoutPresets>();
  presets->SizeTarget = strip.AddComponent<LayoutElement>();
  // Covers the strip's width between two fractions, so the halves meet at 0.5 without overlap.
  auto half = [&](std::string_view name, float from, float to) {
    GameObject& part = Ui::Area(strip, name, {from, 0}, {to, 1});
    part.AddComponent<Image>()->SetColor({0, 0, 0, 0.4f});
    return part.GetComponent<RectTransform>();
  };
  presets->LeftPart = half("Left", 0, 0.5f);
  presets->RightPart = half("Right", 0.5f, 1);
  Ui::Row(strip, "Texts", [&](GameObject& texts) {
    ratio->FirstText = Ui::Label(texts, "Place");
    ratio->SecondText = Ui::Label(texts, "Score");
    ratio->SecondText->GetGameObject()->AddComponent<LayoutElement>();
    presets->NumberText = Ui::Label(texts, "Number");
    Ui::Label(texts, "Remainder", "hudStandingPoints")->GetGameObject()->AddComponent<RemainderView>();
    HudPrefabs::CentreTexts(texts);
  });
  // Comes after the row, because NumberText is set there. The presets and this label then refer to
  // the same text.
  strip.AddComponent<FormattedValueLabel>()->Label = presets->NumberText;
}

// The holder stays active while the strip in it waits for ShowStanding. The hint starts visible
// and goes when BattleWaitingComponent is removed.
void BuildStatus(GameObject& screen) {
  Ui::Child(screen, "Standing", [](GameObject& holder) {
    Ui::OwnEntity(holder);
    Ui::Hidden(holder, "Strip", &BuildStanding);
    auto hint = Ui::Label(holder, "ChatHint", "hudChatHint")->GetGameObject();
    Ui::Place(*hint, {0, 0}, {220, 200}, {400, 24});
    hint->AddComponent<StatusNotice>();
  });
}
// The constant exists for its initializer, which registers the builder during static
// initialization.
const bool isPart = HudCanvases::OnScreen(&BuildStatus, 90);

}  // namespace
}  // namespace game
