#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Animator;
struct PointerEventData;
class Text;
}  // namespace platform

namespace game {

class AnimatedCounterText;
class SpriteByKeyImage;

// On the entity of a league.
struct StepLevelComponent : PlainComponent, SharedMarker {
  std::int32_t Level = 0;
  double Value = 0;  // from which on a player belongs to it
  FIELDS(PlainComponent, Level, Value)
};
struct StepRewardComponent : PlainComponent, SharedMarker {
  std::string Reward;
  FIELDS(PlainComponent, Reward)
};

/// Asks for the entity of a level.
struct IntTagRecord : EcsEvent {
  explicit IntTagRecord(std::int32_t tag = 0) : Tag(tag) {}
  std::int32_t Tag;
  FIELDS(EcsEvent, Tag)
  std::shared_ptr<IEntity> Payload;  // the answer
};

/// What the next step asks for, and gives.
struct NextStepInfo {
  double Delta = 0;
  std::int32_t Count = 0;
  std::string IconKey, Reward, Caption;
};

class NextStepView : public Behaviour, public ITooltipContent {
 public:
  Ref<Text> TitleText, RewardText;
  Ref<SpriteByKeyImage> Icon;
  LocalizedKey DeltaFormatKey, RewardFormatKey;
  FIELDS(Behaviour, TitleText, RewardText, Icon, DeltaFormatKey, RewardFormatKey)

  void Show(const NextStepInfo& info);
  void SetContent(const Boxed& content) override { Show(content.As<NextStepInfo>()); }
};

class NextStepTooltipTrigger : public Behaviour, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  Ref<GameObject> Anchor;  // the prefab with the NextStepView
  LocalizedKey CaptionKey;
  FIELDS(Behaviour, Anchor, CaptionKey)
  bool Shown = false, UseSimpleText = false;
  std::string SimpleText;
  NextStepInfo Info;

  void SetInfo(double delta, std::string_view iconKey, std::string_view reward, std::int32_t count, bool withCaption);
  void OnPointerEnter(PointerEventData*) override;
  void OnPointerExit(PointerEventData*) override;
};

/// A value with its latest change, the step that it has reached, and a preview of the next one.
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
  std::shared_ptr<IEntity> CompareEntity;  // the step before the change

  static Ref<ValueDeltaPanel> Build(GameObject& object);

  void Show(IEntity& step, double value, std::int64_t counterValue, bool isFinal, double gained, bool withCaption);
  void ShowIcon(const IEntity& step);
  void RefreshIcon();
  void Refresh();  // the preview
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
