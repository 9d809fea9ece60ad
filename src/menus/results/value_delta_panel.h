#pragma once

#include "framework/entity.h"
#include "menus/results/next_step_preview.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

class AnimatedCounterText;
class SpriteByKeyImage;

/// Shows a player's league: the value with its latest change, the current league, and a preview of the next league.
class ValueDeltaPanel : public Behaviour {
 public:
  static constexpr std::string_view FinalFlag = "Final", CompareTrigger = "Compare", UpTrigger = "Up",
                                    DownTrigger = "Down";

  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Caption, DeltaText;
  Ref<GameObject> CompareBadge;
  Ref<platform::Animator> Animator, DeltaBadge;
  Ref<NextStepTooltipTrigger> Preview;
  LocalizedKey NormalCaptionKey, FinalCaptionKey, FinalFormatKey;
  Ref<AnimatedCounterText> Counter;
  FIELDS(Behaviour, Icon, Caption, DeltaText, CompareBadge, Animator, DeltaBadge, Preview, NormalCaptionKey,
         FinalCaptionKey, FinalFormatKey, Counter)
  std::shared_ptr<IEntity> CompareEntity;  // the league before the change

  static Ref<ValueDeltaPanel> Build(GameObject& object);

  void Show(IEntity& step, double value, std::int64_t counterValue, bool isFinal, double gained, bool withCaption);
  void ShowIcon(const IEntity& step);
  void RefreshIcon();
  void Refresh();  // updates the preview of the next league
  void AnimateDelta();
  void ShowDelta();
  void PlayCompareTrigger();
  void ClearCompare();
  void SetOverride(EntityId step, double value);
  double ValueFor(const IEntity& step) const;

 private:
  struct Standing {
    std::shared_ptr<IEntity> Entity;
    double Value = 0, Gained = 0;
    std::int64_t CounterValue = 0;
    bool IsFinal = false, WithCaption = false;
  } shown;
  bool compareLower = false;
  OrderedMap<EntityId, double> overrides;
};

}  // namespace game
