#pragma once

#include "menus/stages/stage_components.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class CanvasGroup;
class Text;
}  // namespace platform

namespace game {

class ItemNameRow;
class LevelBadgeView;
class ProgressCaption;
class TooltipSource;

/// Shows and enables the button that opens the map.
class AvailabilityView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ShownParam = "Shown";

  Ref<Animator> ShownAnimator;
  Ref<CanvasGroup> Group;
  LocalizedKey AvailableKey{"items.stage.available"}, UnavailableKey{"items.stage.unavailable"};
  Ref<TooltipSource> Tooltip;
  FIELDS(Behaviour, ShownAnimator, Group, AvailableKey, UnavailableKey, Tooltip)

  void SetShown(bool isShown);
  void SetAvailable(bool isAvailable);
  void ResetShown() { lastShown.reset(); }

 private:
  std::optional<bool> lastShown, lastAvailable;
};

/// Shows the time until the stage ends.
class CountdownView : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  std::vector<Ref<GameObject>> RunningObjects;
  Ref<GameObject> DoneObject;
  FIELDS(Behaviour, Text, RunningObjects, DoneObject)
  void Show(float secondsLeft);
};

/// Shows the best reward that the player can collect next.
class StageBadgeView : public Behaviour, public IComponent {
 public:
  Ref<ItemNameRow> ContainerBadge;
  Ref<ProgressCaption> ProgressBadge;
  Ref<LevelBadgeView> SecondCountBadge, FirstCountBadge, ThirdCountBadge;  // all five badges are prefabs
  Ref<Transform> BadgeParent, SecondParent;  // `SecondParent` is optional; its children are destroyed with the badge
  Ref<GameObject> BadgeRoot;
  FIELDS(Behaviour, ContainerBadge, ProgressBadge, SecondCountBadge, FirstCountBadge, ThirdCountBadge, BadgeParent,
         SecondParent, BadgeRoot)
  bool RefreshPending = false;

  static const ListEntryState& MostNotable(const IEntity& progression, const StageLayouts& layouts);
  void ShowBadgeFor(const ListEntryState& entry);
  void Clear();
};

/// Builds the tile that opens the map, with its countdown and badge. The tile is hidden if there is no progression.
void BuildStageTile(GameObject& object);

}  // namespace game
