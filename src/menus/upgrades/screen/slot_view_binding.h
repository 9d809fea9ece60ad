#pragma once

#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace game {

class SpriteByKeyImage;

/// On the object of a slot's view: lets the slot's entity answer for its tooltip.
using SlotViewAdapter = TooltipTriggerData;

/// Joins slots with the list that shows them, with their steps and with their prices.
class ItemSlotGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// The steps in which what sits in a slot is raised. Points, on the same entity, lead to them.
struct StepThresholds : PlainComponent, SharedMarker {
  std::int32_t NextStep = 0;
  std::vector<std::int32_t> Thresholds;
  FIELDS(PlainComponent, NextStep, Thresholds)
  bool IsReachedBy(std::int64_t points) const {
    return NextStep >= 0 && NextStep < std::ssize(Thresholds) && Thresholds[NextStep] <= points;
  }
};

/// On a slot: says that its next step can be taken.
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

/// Joins a slot, what it costs, and the player's amount of that.
class SlotPriceGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct SlotPriceComponent : PlainComponent, SharedMarker {
  std::string SpriteKey;
  FIELDS(PlainComponent, SpriteKey)
};
struct CommonSlotMarker : PlainComponent, SharedMarker {};  // its price shows whatever group the table is in

class IndexedSlotList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Slots;
  FIELDS(Behaviour, Slots)

  Ref<GameObject> TryGet(std::uint8_t index) const { return index < Slots.size() ? Slots[index] : nullptr; }
};

}  // namespace game
