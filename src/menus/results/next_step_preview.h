#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
struct PointerEventData;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// On the entity of a league.
struct StepLevelComponent : PlainComponent, SharedMarker {
  std::int32_t Level = 0;
  double Value = 0;  // lowest value of a player in this league
  FIELDS(PlainComponent, Level, Value)
};
struct StepRewardComponent : PlainComponent, SharedMarker {
  std::string Reward;
  FIELDS(PlainComponent, Reward)
};

/// Requests the entity of the league with a certain level.
struct IntTagRecord : EcsEvent {
  explicit IntTagRecord(std::int32_t tag = 0) : Tag(tag) {}
  std::int32_t Tag;
  FIELDS(EcsEvent, Tag)
  std::shared_ptr<IEntity> Payload;  // the answer
};

/// What the player still needs for the next league, and its reward.
struct NextStepInfo {
  double Delta = 0;
  std::int32_t Count = 0;
  std::string IconKey, Reward, Caption;
};

/// Tooltip about the next league: the missing points and the reward.
class NextStepView : public Behaviour, public ITooltipContent {
 public:
  Ref<Text> TitleText, RewardText;
  Ref<SpriteByKeyImage> Icon;
  LocalizedKey DeltaFormatKey, RewardFormatKey;
  FIELDS(Behaviour, TitleText, RewardText, Icon, DeltaFormatKey, RewardFormatKey)

  void Show(const NextStepInfo& info);
  void SetContent(const Boxed& content) override { Show(content.As<NextStepInfo>()); }
};

/// Shows a NextStepView as a tooltip while the pointer is over its object.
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
  void OnDisable() override { OnPointerExit(nullptr); }
};

}  // namespace game
