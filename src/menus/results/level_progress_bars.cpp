/*
 * Moves a bar for the user, the hull and the weapon from the points before the last battle to the
 * points after it. ShowGains starts the work when a panel appears: it reads the result, hides bars
 * without data and has ShowUser, ShowItemA and ShowItemB put the others at their old state. After
 * AppearTime, FinishAll starts the movement. A bar that gains levels then runs in a loop, in which
 * the end of each clip calls StepLevel until no level is left to show. Show must come before
 * Finish and StepLevel, which read the state it sets.
 */
#include "menus/results/level_progress_bars.h"

#include "framework/engine/event_dispatch.h"
#include "framework/entity.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_view_model.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/results/result_tables.h"
#include "menus/upgrades/upgrade_levels.h"
#include "model/items/item_components.h"
#include "model/user/level_progress_request.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/moving_bars.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/localization.h"

namespace game {

void LevelProgressBarView::Show(float gain, Thresholds thresholds, const LevelProgress& now,
                                const LocalizedKey& caption) {
  current = now;
  // The old state is computed back from the current total: 1300 points with a gain of 200 give
  // 1100 before the battle. The same thresholds serve for that total, so they must also cover the
  // lower levels.
  before = LevelProgress(TruncToInt64(static_cast<float>(now.Total) - gain), thresholds);
  const float start = before.IsMax ? 1 : before.Fraction();
  // Both fills start at the old fraction, so no gain is visible until Finish. If the old state was
  // already the top level, the bar is full and has no gain text.
  Bar->AnimateTo(start, start);
  shownLevel = before.Level + 1;
  GainText->SetContent(before.IsMax ? "" : FormatText(Culture::Current(), caption.Text(), gain));
}

void LevelProgressBarView::Finish() {
  if (before.IsMax) return;
  const bool rises = before.Level < current.Level;
  Bar->AnimateTo(before.Fraction(), rises ? 1 : current.Fraction());
  if (rises) Animator->SetTrigger(LevelUpTrigger);
}

void LevelProgressBarView::StepLevel() {
  // At the top level there is no next level to fill, so the bar stays full after the first clip,
  // however many levels were gained.
  if (current.IsMax) return;
  Bar->AnimateTo(0, 0);
  // From level 2 to 4, shownLevel starts at 3. Finish fills the bar once, the first call here
  // fills it again and raises shownLevel to 4, and the second call ends at the current fraction
  // without setting the trigger.
  if (shownLevel >= current.Level) return Bar->AnimateTo(0, current.Fraction());
  Bar->AnimateTo(0, 1);
  Animator->SetTrigger(LevelUpTrigger);
  ++shownLevel;
}

Ref<LevelProgressBarView> LevelProgressBarView::Build(GameObject& parent, std::string_view name) {
  return Ui::Add<LevelProgressBarView>(parent, name, [](LevelProgressBarView& view) {
    GameObject& object = *view.GetGameObject();
    const auto size = object.AddComponent<LayoutElement>();
    size->SetPreferredHeight(24);
    size->SetFlexibleHeight(0);
    view.Animator = object.AddComponent<platform::Animator>();
    // The clip's callback is StepLevel, which can set the same trigger again. That is how one bar
    // plays several level-ups in a row.
    view.Animator->Controller = PlayOnceClips(LevelUpTrigger, 0.8f, &LevelProgressBarView::StepLevel);
    view.NameText = Ui::Label(object, "Name");
    view.NameText->SetLineBreaks(false);
    view.Bar = Ui::Add<DualFillBar>(object, "Bar", [](DualFillBar& bar) {
      bar.AddFills();
      bar.SecondFill->SetColor(UiSurface::Own);
    });
    view.GainText = Ui::Label(object, "Gain");
    view.GainText->SetColor(UiSurface::Own);
    view.GainText->SetAlignment(TextAnchor::MiddleRight);
    BoxLayout::Line(object);  // with fixed widths, so that the bars of all rows align
    BoxLayout::KeepWidth(*view.NameText->GetGameObject(), 144);
    BoxLayout::KeepHeight(*view.Bar->GetGameObject(), 16);
    BoxLayout::TakeRest(*view.Bar->GetGameObject());
    BoxLayout::KeepWidth(*view.GainText->GetGameObject(), 72);
  });
}

void LevelProgressSource::ShowUserProgress(LevelProgressBarView& bar, IEntity& user, float gain, Thresholds thresholds,
                                           const LocalizedKey& caption) {
  bar.Show(gain, thresholds, EventDispatch::ScheduleNew<LevelProgressRequestEvent>(&user).Progress, caption);
}

void LevelProgressSource::ShowItemProgress(LevelProgressBarView& bar, const IEntity& ownedItem, float gain,
                                           std::int32_t level, Thresholds thresholds, const LocalizedKey& caption) {
  const auto& model = Cast<ItemModelAccessors>(Items->At(PartOf<ItemLinkComponent>(ownedItem).MarketId));
  bar.NameText->SetContent(model.Name());
  const std::int64_t last = At(thresholds, std::ssize(thresholds) - 1);
  const std::int32_t top = UpgradeLevels::Max;
  // At the top level the gain is added to the last threshold, because Show subtracts it again:
  // with 5000 and a gain of 120, the total is 5120 and the old state 5000. If only the model is at
  // the top, the total is the last threshold itself.
  const std::int64_t total = level == top ? TruncToInt32(gain) + last : model.Level() == top ? last : model.Remaining();
  bar.Show(gain, thresholds, LevelProgress(total, thresholds), caption);
}

namespace {

/// Shows the points that the user, the hull and the weapon gained in the last battle.
class LevelProgressResultSystem : public EntityLookup {
 public:
  struct UserNode : UserEntity {
    Has<ResultComponent> Result;
    Has<LevelTableComponent> Table;
  };

  LevelProgressResultSystem() { On<&LevelProgressResultSystem::ShowGains>(); }

  void ShowGains(ComponentAddedEvent&, NodeWith<LevelProgressPanel>& node, All<UserNode> user) {
    LevelProgressPanel& panel = *node.Its;
    const IdLookupTables& result = user->Result->Tables;
    panel.HideAll();
    if (result.Done || result.Closed) return;
    for (const auto& decoration : panel.Decorations) {
      decoration->SetActive(true);
      decoration->GetComponent<CanvasGroup>()->Alpha = 1;
    }
    const PersonalResult& earned = result.Personal;
    const ResultRecord& own = result.Find(user->Entity->Id());
    const auto levels = LevelThresholds::ToReach(user->Table->Thresholds);
    // The bars are among the decorations that were just switched on, so a bar without data has to
    // be switched off after that loop.
    panel.UserBar->GetGameObject()->SetActive(!levels.empty());
    if (!levels.empty()) panel.ShowUser(*user->Entity, static_cast<float>(earned.GainedPoints), levels, Caption);
    panel.ItemBarA->GetGameObject()->SetActive(
        ShowItem(panel, &LevelProgressPanel::ShowItemA, own.ItemIdC, earned.GainedItemPoints, earned.Hull));
    panel.ItemBarB->GetGameObject()->SetActive(
        ShowItem(panel, &LevelProgressPanel::ShowItemB, own.ItemIdD, earned.GainedItemPoints, earned.Weapon));
    panel.InvokeAfter(AppearTime, &LevelProgressPanel::FinishAll);
  }

 private:
  static constexpr float AppearTime = 0.3f;  // seconds
  static inline const LocalizedKey Caption{"resultGain"};

  // `show` picks the bar, and the return value tells the caller whether that bar has anything to
  // show. The thresholds are a temporary vector that lives until the call ends, so `show` may use
  // its span only during the call.
  static bool ShowItem(LevelProgressPanel& panel, decltype(&LevelProgressPanel::ShowItemA) show, EntityId marketItem,
                       std::int32_t gain, const ItemProgressResult& reached) {
    const auto model = LevelProgressSource::Items->GetOrCreate(marketItem);
    const auto* progress = model && model->OwnedItem ? model->Owned().TryGetComponentOf<ProgressComponent>() : nullptr;
    if (!progress) return false;  // null if the player no longer owns the item
    (panel.*show)(model->Owned(), static_cast<float>(gain), reached.Level, ThresholdsOf(*progress, reached), Caption);
    return true;
  }

  /// An item only knows the thresholds of its current level. All lower levels are assumed to be equally long.
  static std::vector<std::int32_t> ThresholdsOf(const ProgressComponent& progress, const ItemProgressResult& reached) {
    // Level 4 with Start and LevelStart at 300 and Required at 500 gives three lower levels and
    // the thresholds 0, 100, 200, 300, 500. At level 1 or below, `below` is 0, so the loop with
    // its division does not run and just LevelStart and Required remain.
    const std::int64_t below = std::clamp<std::int64_t>(std::int64_t{reached.Level} - 1, 0, UpgradeLevels::Max);
    const std::int64_t points = std::max(reached.Start, 0);
    std::vector<std::int32_t> thresholds;
    for (std::int64_t level = 0; level < below; ++level)
      thresholds.push_back(static_cast<std::int32_t>(progress.LevelStart - points + points * level / below));
    thresholds.insert(thresholds.end(), {progress.LevelStart, progress.Required});
    return thresholds;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, LevelProgressResultSystem);

}  // namespace

Ref<LevelProgressPanel> LevelProgressPanel::Build(GameObject& object) {
  const auto column = object.AddComponent<VerticalLayoutGroup>();
  column->SetSpacing(12);
  constexpr int inside = static_cast<int>(Gap::Inside);
  column->SetPadding({inside, inside, inside, inside});
  column->SetChildForceExpandHeight(false);
  auto panel = object.AddComponent<LevelProgressPanel>();
  const Ref<Text> title = Ui::Heading(object, "Title", "resultProgress");
  panel->UserBar = LevelProgressBarView::Build(object, "User");
  panel->UserBar->NameText->GetGameObject()->AddComponent<Caption>()->Key = {"detailsExperience"};
  panel->ItemBarA = LevelProgressBarView::Build(object, "Hull");
  panel->ItemBarB = LevelProgressBarView::Build(object, "Weapon");
  panel->Decorations = {title->GetGameObject(), panel->UserBar->GetGameObject(), panel->ItemBarA->GetGameObject(),
                        panel->ItemBarB->GetGameObject()};
  // ShowGains and HideAll set the alpha of each decoration through this group, so a new decoration
  // must be in the list before this loop.
  for (const auto& decoration : panel->Decorations) decoration->AddComponent<CanvasGroup>();
  Ui::OwnEntity(object);
  return panel;
}

void LevelProgressPanel::FinishAll() {
  for (const auto& bar : {UserBar, ItemBarA, ItemBarB}) bar->Finish();
}

void LevelProgressPanel::HideAll() {
  for (const auto& decoration : Decorations) decoration->SetActive(false);
  for (const auto& decoration : Decorations) decoration->GetComponent<CanvasGroup>()->Alpha = 0;
}

}  // namespace game
