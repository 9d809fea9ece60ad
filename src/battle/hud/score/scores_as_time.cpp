/*
 * Switches number displays marked with CounterTimeFormat to minutes and seconds, and hides
 * RemainderView objects. Each handler also asks for a SurvivalNode, so other battles keep their
 * plain numbers.
 */
#include "battle/hud/score/scores_as_time.h"

#include "battle/hud/gauges/ratio_text.h"
#include "framework/system.h"
#include "model/battle/mode_rules.h"
#include "services/loop/time_format.h"
#include "ui/numbers/formatted_value_label.h"

namespace game {

namespace {

/// Shows scores as minutes and seconds in battles where players collect time.
class HudCounterFormatSystem : public EntityLookup {
 public:
  // View is the type of the number display, so one node definition serves both RatioText and
  // FormattedValueLabel. A display without CounterTimeFormat doesn't match.
  template <class View>
  struct TimeNode : Node {
    Has<View> Counter;
    Has<CounterTimeFormat> IsTime;
  };
  using SurvivalNode = NodeWith<SurvivalModeMarker>;

  HudCounterFormatSystem() {
    On<&HudCounterFormatSystem::FormatRatio>();
    On<&HudCounterFormatSystem::FormatLabel>();
    On<&HudCounterFormatSystem::HideRemainder>();
  }

  void FormatRatio(ComponentAddedEvent&, TimeNode<RatioText>& ratio, All<SurvivalNode>) {
    ratio.Counter->SetConverter(&TimeText::MinutesSeconds);
    ratio.Counter->SetFixedWidth(true);
  }
  // A zero is blanked after the formatter is set, so that nothing SetFormatter may write remains
  // visible.
  void FormatLabel(ComponentAddedEvent&, TimeNode<FormattedValueLabel>& label, All<SurvivalNode>) {
    label.Counter->SetFormatter(&TimeText::MinutesSeconds);
    if (label.Counter->Value == 0) label.Counter->Label->SetContent("");  // no time was set yet
  }
  void HideRemainder(ComponentAddedEvent&, NodeWith<RemainderView>& view, All<SurvivalNode>) {
    view.Its->GetGameObject()->SetActive(false);
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, HudCounterFormatSystem);

}  // namespace game
