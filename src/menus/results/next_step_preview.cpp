/*
 * Answers queries for the entity of a league level and shows a tooltip about the next league.
 * SetInfo stores the figures in the trigger, so it has to run before the pointer enters.
 * OnPointerEnter then passes either SimpleText or Info with the prefab to the shared presenter,
 * and NextStepView turns Info into texts and an icon.
 */
#include "menus/results/next_step_preview.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "platform/machine/input.h"
#include "platform/ui/event_data.h"
#include "platform/ui/text.h"

namespace game {
namespace {

class StepLookupSystem : public EntityLookup {
 public:
  struct StepNode : Node {
    Has<StepLevelComponent> Step;
  };

  StepLookupSystem() { On<&StepLookupSystem::Answer>(); }

  void Answer(IntTagRecord& query, StepNode&, All<NodeList<StepNode>> steps) {
    for (StepNode& step : steps) {
      // If no league has the level, Payload stays as it was, so the sender has to expect null.
      if (step.Step->Level == query.Tag) query.Payload = step.Entity->Share();
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, StepLookupSystem);

}  // namespace

REGISTER(StepLevelComponent);
REGISTER(StepRewardComponent);

void NextStepView::Show(const NextStepInfo& info) {
  const std::string heading = info.Caption.empty() ? TitleText->Content() : info.Caption + "\n";
  TitleText->SetContent(heading + FormatText(DeltaFormatKey.Text(), info.Delta));
  Icon->SetKey(info.IconKey);
  RewardText->SetContent(FormatText(RewardFormatKey.Text(), info.Reward));
}

void NextStepTooltipTrigger::SetInfo(double delta, std::string_view iconKey, std::string_view reward,
                                     std::int32_t count, bool withCaption) {
  Info = {delta, count, std::string(iconKey), std::string(reward), withCaption ? CaptionKey.Text() : ""};
}

void NextStepTooltipTrigger::OnPointerEnter(PointerEventData*) {
  // A blocked pointer leaves Shown false, so the later exit hides nothing.
  if (EventDispatch::ScheduleNew<PointerBlockQuery>().Blocked) return;
  Shown = true;
  if (UseSimpleText) {
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), SimpleText);
  } else {
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), Info, Anchor);
  }
}

void NextStepTooltipTrigger::OnPointerExit(PointerEventData*) {
  const auto shared = TooltipPresenter::Instance();  // may be null: the presenter can be destroyed first
  // Clearing Shown makes a second call, such as the one from OnDisable, leave the tooltip of
  // another object alone.
  if (std::exchange(Shown, false) && shared) shared->Hide();
}

}  // namespace game
