#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace game {

/// Buttons for the slots of the ItemSlotGroupComponent on the same entity. `Slots[i]` is for the slot with index `i`.
class IndexedSlotList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Slots;
  FIELDS(Behaviour, Slots)

  Ref<GameObject> TryGet(std::uint8_t index) const { return index < Slots.size() ? Slots[index] : nullptr; }
};

}  // namespace game
