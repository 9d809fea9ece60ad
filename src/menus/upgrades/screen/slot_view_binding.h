#pragma once

#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace game {

class BusyPanel;
class SpriteByKeyImage;

/// On the object of a slot's view. Asks the slot's entity for the content of the tooltip.
using SlotViewAdapter = TooltipTriggerData;

/// Joins slots, the list that shows them, their `StepThresholds` and their table of prices.
class ItemSlotGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// The points needed for each step of a slot. `ProgressPointsComponent` on the same entity has the player's points.
struct StepThresholds : PlainComponent, SharedMarker {
  std::int32_t NextStep = 0;
  std::vector<std::int32_t> Thresholds;
  FIELDS(PlainComponent, NextStep, Thresholds)
  bool IsReachedBy(std::int64_t points) const {
    return NextStep >= 0 && NextStep < std::ssize(Thresholds) && Thresholds[NextStep] <= points;
  }
};

/// On a slot: shows that the player has enough points for the next step.
class SlotIndicator : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Indicator;
  FIELDS(Behaviour, Indicator)
};

/// On a slot: shows the sprite of its IconKeyComponent.
class SlotIconView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Icon)
};

/// Joins a slot, its price, and the amount of that currency that the player has.
class SlotPriceGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct SlotPriceComponent : PlainComponent, SharedMarker {
  std::string SpriteKey;
  FIELDS(PlainComponent, SpriteKey)
};
struct CommonSlotMarker : PlainComponent, SharedMarker {};  // on a slot whose price is in every `CurrencyIconTable`

/// Adds the buttons of slots to the slots' entities as components.
struct SlotButtons {
  static void Bind(const Ref<BusyPanel>& view, IEntity& slot);
  /// Removes the buttons from all slots, because the slots outlive the menu.
  static void UnbindAll();
};

}  // namespace game
