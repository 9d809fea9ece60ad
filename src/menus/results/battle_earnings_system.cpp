/*
 * Carries the result of the last battle to the outcome view, the details screen and the mode
 * label. Handlers run when a component is added on either side, so view and result may appear in
 * any order. `ShowDetails` obtains a status by event, decides on the league section, fills the
 * numbers and schedules the event that starts the rings. Coins have a handler of their own,
 * because the pay is a separate component. For a closed result the header says that the battle was
 * watched, and the details stay unfilled.
 */
#include <algorithm>

#include "menus/results/battle_earnings.h"
#include "menus/results/battle_outcome.h"
#include "menus/results/result_lists.h"
#include "menus/results/value_delta_panel.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/entity_looks.h"
#include "platform/ui/text.h"
#include "ui/lists/entry_value_event.h"
#include "ui/looks/ui_surface.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

/// Starts the rings a short time after the screen has appeared.
struct DetailsDelayedEvent : EcsEvent {};

using ScreenNode = NodeWith<ItemDetailsScreen>;
using OutcomeNode = NodeWith<BattleOutcome>;
using ResultNode = NodeWith<ResultComponent>;

std::string MapName(const IdLookupTables& result) {
  const auto* name = EntityLooks::Find<NameTextComponent>(result.MapId);
  return name ? name->Text : "";
}

/// Fills the details screen from the result of the last battle.
class ItemDetailsSystem : public EntityLookup {
 public:
  static constexpr float RingDelay = 0.3f;  // seconds

  // Adds the level and its table to the result, so `ShowDetails` waits for all three while
  // `ShowOutcome` needs the result alone.
  struct UserNode : ResultNode {
    Has<LevelComponent> Level;
    Has<LevelTableComponent> Table;
  };

  ItemDetailsSystem() {
    On<&ItemDetailsSystem::ShowOutcome>();
    On<&ItemDetailsSystem::ShowDetails>();
    On<&ItemDetailsSystem::ShowPay>();
    On<&ItemDetailsSystem::AnswerStatus>();
    On<&ItemDetailsSystem::AnswerHasComponent>();
    On<&ItemDetailsSystem::RunRings>();
    On<&ItemDetailsSystem::SkipDelay>();
    On<&ItemDetailsSystem::ForwardFlag>();
    On<&ItemDetailsSystem::ForwardSectionValue>();
    // Registered as a late handler so that the tutorial step comes after the normal handlers for
    // the same event.
    OnLate<&ItemDetailsSystem::TriggerTutorialStep>();
  }

  void ShowOutcome(ComponentAddedEvent&, AnyOf<OutcomeNode, ResultNode>, All<ResultNode> user,
                   Each<All<OutcomeNode>> outcome) {
    const IdLookupTables& result = user->Its->Tables;
    for (const auto& score : outcome->Its->Scores) score->SetActive(result.HasSides());
    ItemDetailsScreen& screen = *outcome->Its->Details;
    // A place is looked up only for a player who took part in a mode without sides; otherwise the
    // header gets 0.
    const bool hasPlace = !result.Closed && !ModeRules::HasSides(result.Mode);
    RefreshHeader(screen, result, hasPlace ? PlaceOf(result.Find(user->Entity->Id()), result) : 0);
    // The watched title replaces the one that `RefreshHeader` has just set, so it must come after
    // that call. The line with mode and map stays.
    if (!result.Closed) return;
    screen.HeaderText->SetContent(Localization::Get("resultWatched"));
    screen.HeaderText->SetColor(UiSurface::Text);
  }

  void ShowDetails(ComponentAddedEvent&, AnyOf<ScreenNode, UserNode>) {
    ScreenNode* screen = NodesOfType<ScreenNode>().First();
    UserNode* user = NodesOfType<UserNode>().First();
    // The first call usually finds only one side and returns; the component that arrives last
    // triggers the real work.
    if (!screen || !user || user->Its->Tables.Closed) return;
    const IdLookupTables& result = user->Its->Tables;
    DetailsStatusRequest request;
    request.Special = result.KindCode == 2 || result.KindCode == 3 || result.KindCode == 10;
    ScheduleEventOnNode(request, *screen);
    // `AnswerStatus` writes into the local request, so the event has to be handled before the
    // scheduling call returns. The sections must be known before `ShowSectionTwo` reads them.
    screen->Its->SetStatus(request.Status);
    const ResultRecord& own = result.Find(user->Entity->Id());
    ShowSectionTwo(*screen, result.Personal.League, own);
    ShowProgress(*screen->Its, *user, own);
    NewEventOfType<DetailsDelayedEvent>().AttachNode(*screen).ScheduleDelayed(RingDelay);
  }

  void ShowPay(ComponentAddedEvent&, AnyOf<ScreenNode, NodeWith<BattlePayComponent>>, All<ScreenNode> screen,
               All<Optional<NodeWith<BattlePayComponent>>> user) {
    // Without a pay component the amount is 0, which hides the row. When the pay is added, this
    // handler runs again and counts the coins up.
    screen->Its->ShowCoins(user ? user->Its->Coins : 0);
  }

  void AnswerStatus(DetailsStatusRequest& request, Node&, All<ResultNode> user,
                    All<NodeList<NodeWith<DetailsStandIn>>> standIns) {
    const IdLookupTables& result = user->Its->Tables;
    if (result.Done) {
      request.Status = 5;
    } else if (!standIns.empty()) {
      for (auto& standIn : standIns) standIn.Its->GetGameObject()->SetActive(false);
      request.Status = 6;
    } else {
      request.Status = result.Type == 0 ? 4 : result.Type == 1 ? (request.Special ? 2 : 1) : result.Type == 2 ? 3 : 0;
    }
  }

  void AnswerHasComponent(FinalStepQuery& query, Node&, All<Optional<ResultNode>> user) {
    if (!user) return;
    const EntityId step = user->Its->Tables.Personal.League.StepId;
    // The entity may not be loaded, so its existence is checked before it is fetched.
    query.Flag = HasEntity(step) && GetEntityById(step).HasComponentOf<FinalStepMarker>();
  }

  void RunRings(DetailsDelayedEvent&, ScreenNode& screen) { screen.Its->ResumeRings(); }

  void SkipDelay(PanelClickEvent& click, ScreenNode& screen) {
    // Sends the same event that the delay would send. Nothing here cancels the delayed one, so
    // `ResumeRings` can run a second time.
    if (click.Flag) return ScheduleEventOfTypeOnNode<DetailsDelayedEvent>(screen);
    screen.Its->Pending = true;
  }

  void ForwardFlag(ItemDetailsForwardFlagEvent&, ScreenNode& screen, All<ResultNode> user) {
    // Hidden before the containers are used, so that a second click cannot send the request again.
    screen.Its->OpenButton->SetActive(false);
    NodeFlagForwarder::UseAll(user->Its->Tables.Personal.ContainerId);
  }

  void ForwardSectionValue(EntryValueEvent& event, Node& step, All<ScreenNode> screen, All<ResultNode> user) {
    // A new value matters only while the league section belongs to the current status and the
    // player took part.
    if (user->Its->Tables.Closed || !screen->Its->HasSectionTwo()) return;
    screen->Its->SectionView->SetOverride(step.Entity->Id(), static_cast<double>(event.Value));
  }

  void TriggerTutorialStep(ComponentAddedEvent&, ScreenNode& screen) {
    if (auto trigger = screen.Its->GetComponent<TutorialStepTrigger>()) trigger->Activate();
  }

 private:
  // Returns the place counted from 1, so the third record gives 3, or 0 if the player is not in
  // the list.
  static std::int32_t PlaceOf(const ResultRecord& own, const IdLookupTables& result) {
    auto found = std::ranges::find(result.ListC, own.RecordId, &ResultRecord::RecordId);
    return found == result.ListC.end() ? 0 : static_cast<std::int32_t>(found - result.ListC.begin()) + 1;
  }

  static void RefreshHeader(ItemDetailsScreen& screen, const IdLookupTables& result, std::int32_t place) {
    screen.SetHeader(result.Mode, result.Type, result.Personal.Outcome, MapName(result), place);
  }

  void ShowSectionTwo(ScreenNode& node, const LeagueResult& league, const ResultRecord& own) {
    ItemDetailsScreen& screen = *node.Its;
    if (!screen.HasSectionTwo() || !HasEntity(league.StepId)) return screen.HideSectionTwo();
    screen.ShowSectionTwo();
    IEntity& step = GetEntityById(league.StepId);
    // A comparison needs two different leagues, and the previous one must still exist as an
    // entity.
    const bool hasChanged = league.StepId != league.PreviousStepId && HasEntity(league.PreviousStepId);
    // The view is reused, so a comparison from an earlier battle has to be cleared even if the
    // league did not change now.
    screen.SectionView->ClearCompare();
    if (hasChanged) screen.SectionView->CompareEntity = GetEntityById(league.PreviousStepId).Share();
    FinalStepQuery isFinal;
    ScheduleEventOnNode(isFinal, node);
    screen.SectionView->Show(step, league.Value, league.Place, isFinal.Flag, league.Gained, own.IsUnfair);
    screen.SectionView->AnimateDelta();
    if (hasChanged) screen.SectionView->PlayCompareTrigger();
  }

  static void ShowProgress(ItemDetailsScreen& screen, const UserNode& user, const ResultRecord& own) {
    const PersonalResult& earned = user.Its->Tables.Personal;
    const std::vector<std::int32_t>& thresholds = user.Table->Thresholds;
    // Returns 0 outside the table. With thresholds 0, 100 and 500, level 2 runs from 100 to 500,
    // while level 3 ends at 0, which `ShowLevel` takes as having no next level.
    auto threshold = [&](std::ptrdiff_t index) {
      return index >= 0 && index < std::ssize(thresholds) ? thresholds[index] : 0;
    };
    // If true, the score is a time, not points.
    const bool countsTime = ModeRulesTable::For(user.Its->Tables.KindCode).CountsTime;
    // In timed modes the gained points stand in for the score, so the experience line shows no
    // bonus.
    const std::int32_t level = user.Level->Level, score = countsTime ? earned.GainedPoints : own.Priority;
    screen.ShowLevel({threshold(level - 1), threshold(level), earned.Points, score, earned.GainedPoints}, level,
                     LevelNames(thresholds));

    const auto container = Modules::ItemModels->Find(earned.ContainerId);
    screen.OpenButton->SetActive(container && container->IsOwnedAvailable());
    // Container points begin again at 0 for each container, so there is no start value as with
    // levels. An unknown container gets an empty icon key.
    screen.ShowSecondProgress({0, earned.ContainerLimit, earned.ContainerPoints, score, earned.GainedContainerPoints},
                              container ? container->IconKey : "");
    if (auto* table = NodesOfType<NodeWith<SlotLevelTable>>().First())
      screen.ShowCharts(own.ItemIdC, own.ItemIdD, own.Items, *table->Its);
    // Hull and weapon receive the same gain but have separate levels and limits.
    screen.ShowGroupA({earned.Hull.Start, earned.Hull.End, earned.Hull.Points, score, earned.GainedItemPoints},
                      earned.Hull.Level);
    screen.ShowGroupB({earned.Weapon.Start, earned.Weapon.End, earned.Weapon.Points, score, earned.GainedItemPoints},
                      earned.Weapon.Level);
  }

  /// Returns the names of all levels, indexed by level. Levels start at 1, so the first name is not used.
  static std::vector<std::string> LevelNames(const std::vector<std::int32_t>& thresholds) {
    std::vector<std::string> names;
    // The size before each push is the level being named. Three thresholds give indices 0 to 3, so
    // the highest level has a name too.
    while (names.size() < thresholds.size() + 1)
      names.push_back(FormatText("{0} {1}", Localization::Get("upgradeLevel"), names.size()));
    return names;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemDetailsSystem);

class DetailsKindLabelSystem : public EntityLookup {
 public:
  using LabelNode = NodeWith<DetailsKindLabel>;

  DetailsKindLabelSystem() { On<&DetailsKindLabelSystem::Show>(); }

  // Fills each label again when a label or a result appears. Exactly one of the two icons is
  // active afterwards.
  void Show(ComponentAddedEvent&, AnyOf<LabelNode, ResultNode>, All<ResultNode> user, Each<All<LabelNode>> label) {
    const IdLookupTables& result = user->Its->Tables;
    label->Its->Label->SetContent(
        FormatText("{0}, {1}", Localization::Get(FormatText("room{0}", result.Mode)), MapName(result)));
    label->Its->WithoutSides->SetActive(!ModeRules::HasSides(result.Mode));
    label->Its->WithSides->SetActive(ModeRules::HasSides(result.Mode));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, DetailsKindLabelSystem);

}  // namespace
}  // namespace game
