/*
 * Shows a player's league with its value, the latest change and a preview of the next league. Show
 * stores the standing that the other methods read, updates the preview and chooses the icon. The
 * caller then starts the two animations separately: AnimateDelta counts from the old value to the
 * new one, and PlayCompareTrigger replaces the old league's icon after a promotion. CompareEntity
 * has to be set before Show, which compares the two levels.
 */
#include "menus/results/value_delta_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/needs/log.h"
#include "framework/nodes/part_of.h"
#include "menus/results/next_step_preview.h"
#include "model/items/entity_looks.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/animated_counter_text.h"

namespace game {
namespace {

// A step without a level component counts as level 0, so Refresh asks for level 1 as the next one.
std::int32_t LevelOf(const IEntity& step) {
  const auto* level = step.TryGetComponentOf<StepLevelComponent>();
  return level ? level->Level : 0;
}

Ref<GameObject> NextStepPrefab() {
  return Ui::Prefab<NextStepView>("NextStep",
                                  [](NextStepView& view, GameObject& root) {
                                    const auto column = root.AddComponent<VerticalLayoutGroup>();
                                    constexpr int inside = static_cast<int>(Gap::Inside);
                                    column->SetPadding({inside, inside, inside, inside});
                                    view.TitleText = Ui::Label(root, "Title");
                                    view.Icon = Ui::Icon(root, "Icon");
                                    BoxLayout::KeepHeight(*view.Icon->GetGameObject(), 48);
                                    view.RewardText = Ui::Label(root, "Reward");
                                    view.DeltaFormatKey = {"leagueMissing"};
                                    view.RewardFormatKey = {"leagueReward"};
                                  })
      ->GetGameObject();
}

// A promotion fades the panel out for 0.3 seconds, changes the icon while nothing is visible, and
// fades it in again with the badge. The clips look for the ValueDeltaPanel and the CanvasGroup on
// the animator's own object, so all three have to stay together.
Controller PromotionClips() {
  const auto showBadge = [](bool isShown) {
    return [=](GameObject& panel, float) { panel.GetComponent<ValueDeltaPanel>()->CompareBadge->SetActive(isShown); };
  };
  Controller clips;
  clips.State("Rest").Write(showBadge(false));
  clips.State("Leave", 0.3f)
      .On(ValueDeltaPanel::CompareTrigger)
      .Write(&CanvasGroup::Alpha, 1, 0)
      .AtEnd(&ValueDeltaPanel::RefreshIcon)
      .Then("Enter");
  clips.State("Enter", 0.3f).Write(&CanvasGroup::Alpha, 0, 1).Write(showBadge(true));
  return clips;
}

Controller DeltaClips() {
  Controller clips;
  clips.State("Rest");
  for (auto [trigger, color] :
       {std::pair{ValueDeltaPanel::UpTrigger, UiSurface::Own}, {ValueDeltaPanel::DownTrigger, UiSurface::Foe}}) {
    // The trigger's name is also the name of the state. The colour is captured by value because
    // the clip outlives this loop.
    clips.State(trigger, 0.3f).On(trigger).Write(&CanvasGroup::Alpha, 0, 1).Write([color](GameObject& delta, float) {
      delta.GetComponent<Text>()->SetColor(color);
    });
  }
  return clips;
}

}  // namespace

void ValueDeltaPanel::Show(IEntity& step, double value, std::int64_t counterValue, bool isFinal, double gained,
                           bool withCaption) {
  // The values follow the order of the fields in Standing, where `gained` comes before
  // `counterValue`, unlike in the parameters.
  shown = {step.Share(), value, gained, counterValue, isFinal, withCaption};
  Refresh();
  // After a rise from level 2 to 3, the icon of level 2 is shown first, and RefreshIcon changes it
  // during the animation. With an equal or lower level the present league appears at once.
  compareLower = CompareEntity && LevelOf(*CompareEntity) < LevelOf(step);
  ShowIcon(compareLower ? *CompareEntity : step);
}

// Reads `shown`, so Show has to store the standing first. The counter is set here only for a final
// standing; otherwise AnimateDelta moves it.
void ValueDeltaPanel::ShowIcon(const IEntity& step) {
  Icon->SetKey(EntityLooks::IconOf(step));
  Caption->SetContent((shown.IsFinal ? FinalCaptionKey : NormalCaptionKey).Text());
  if (shown.IsFinal) Counter->SetImmediate(shown.CounterValue);
}

void ValueDeltaPanel::RefreshIcon() {
  if (!shown.Entity) ThrowNullReference("league on the result panel");
  ShowIcon(*shown.Entity);
}

void ValueDeltaPanel::Refresh() {
  Animator->SetBool(FinalFlag, shown.IsFinal);
  Preview->UseSimpleText = shown.IsFinal;
  if (shown.IsFinal) {
    Preview->SimpleText = FormatText(FinalFormatKey.Text(), std::trunc(shown.Value));
    return;
  }
  // SetOverride can get here before Show has stored a league.
  if (!shown.Entity) return;
  // The event asks for the league one level higher. Its answer is read from Payload directly after
  // sending, so a handler has to fill it during the call.
  IntTagRecord query(WrapAdd(LevelOf(*shown.Entity), 1));
  EngineAccess::SendEvent(query, *shown.Entity);
  const auto* reward = query.Payload ? query.Payload->TryGetComponentOf<StepRewardComponent>() : nullptr;
  if (!reward)
    return Log::LoggerOf<ValueDeltaPanel>().Format(LogLevel::Warn, "League {0} is unknown or has no reward", query.Tag);
  const IEntity& next = *query.Payload;
  // The missing value is measured from the truncated value, as the counter displays it: with 1200
  // needed and 1130.7 reached, it is 70.
  Preview->SetInfo(ValueFor(next) - std::trunc(shown.Value), EntityLooks::IconOf(next), reward->Reward,
                   TruncToInt32(shown.Gained), shown.WithCaption);
}

void ValueDeltaPanel::AnimateDelta() {
  if (shown.IsFinal) return DeltaBadge->GetGameObject()->SetActive(false);
  ShowDelta();
  // Starts at the value before the change. With a value of 1130.7 and a gain of 20.5, the counter
  // runs from 1110 to 1130.
  Counter->SetImmediate(TruncToInt64(shown.Value - shown.Gained));
  Counter->AnimateTo(TruncToInt64(shown.Value));
}

void ValueDeltaPanel::ShowDelta() {
  // Subtracts the truncated values instead of truncating the gain, so that the badge agrees with
  // the counter. A gain of 0.5 that leads to 100.2 goes from 99 to 100 and shows +1. The 64-bit
  // subtraction cannot overflow with two 32-bit numbers.
  const std::int64_t delta = std::int64_t{TruncToInt32(shown.Value)} - TruncToInt32(shown.Value - shown.Gained);
  DeltaBadge->GetGameObject()->SetActive(delta != 0);
  DeltaBadge->SetTrigger(delta < 0 ? DownTrigger : UpTrigger);
  DeltaText->SetContent(FormatNumber(delta, "+0;-0;0"));
}

// Needed after a promotion, because the old league's icon stays until this animation has run.
void ValueDeltaPanel::PlayCompareTrigger() {
  if (compareLower) Animator->SetTrigger(CompareTrigger);
}

void ValueDeltaPanel::ClearCompare() {
  CompareEntity = nullptr;
  CompareBadge->SetActive(false);
}

void ValueDeltaPanel::SetOverride(EntityId step, double value) {
  overrides[step] = value;
  Refresh();
}

// An override can raise the value but not lower it: with an own value of 1200, an override of 1100
// has no effect.
double ValueDeltaPanel::ValueFor(const IEntity& step) const {
  const double own = PartOf<StepLevelComponent>(step).Value;
  const double* raised = overrides.Find(step.Id());
  return raised ? std::max(own, *raised) : own;
}

Ref<ValueDeltaPanel> ValueDeltaPanel::Build(GameObject& object) {
  auto panel = object.AddComponent<ValueDeltaPanel>();
  object.AddComponent<CanvasGroup>();
  panel->Animator = object.AddComponent<platform::Animator>();
  panel->Animator->Controller = PromotionClips();
  panel->NormalCaptionKey = {"leaguePoints"};
  panel->FinalCaptionKey = {"leaguePlace"};
  panel->FinalFormatKey = {"leagueFinalPoints"};
  Ui::Row(object, "Standing", [&](GameObject& row) {
    panel->Icon = Ui::Icon(row, "Icon");
    // Lets the icon receive pointer events, which the tooltip trigger on the same object needs.
    panel->Icon->GetComponent<Image>()->RaycastTarget = true;
    panel->Preview = panel->Icon->GetGameObject()->AddComponent<NextStepTooltipTrigger>();
    panel->Preview->Anchor = NextStepPrefab();
    panel->Preview->CaptionKey = {"leagueUneven"};
    panel->Caption = Ui::Label(row, "Caption");
    const Ref<Text> value = Ui::Label(row, "Value");
    value->GetGameObject()->AddComponent<platform::Animator>();
    panel->Counter = value->GetGameObject()->AddComponent<AnimatedCounterText>();
    panel->Counter->Text = value;
    panel->Counter->Format = "{0:N0}";
    panel->DeltaText = Ui::HiddenLabel(row, "Delta");
    // The change has its own canvas group and animator, so it fades independently of the panel.
    panel->DeltaText->GetGameObject()->AddComponent<CanvasGroup>();
    panel->DeltaBadge = panel->DeltaText->GetGameObject()->AddComponent<platform::Animator>();
    panel->DeltaBadge->Controller = DeltaClips();
    const Ref<Text> promoted = Ui::HiddenLabel(row, "Promoted", "leaguePromoted");
    promoted->SetColor(UiSurface::Main);
    panel->CompareBadge = promoted->GetGameObject();
    BoxLayout::Line(row)->SetSpacing(Gap::Inside);
    BoxLayout::KeepSize(*panel->Icon->GetGameObject(), {48, 48});
  });
  return panel;
}

}  // namespace game
