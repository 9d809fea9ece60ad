#pragma once

#include "ui/dropdowns/dropdown.h"
#include "ui/dropdowns/option_entities.h"

namespace game {

/// Lists the captions of the option entities of its own entity.
class EntityDropdown : public OptionDropdown, public IComponent {
 public:
  FIELDS(OptionDropdown)

  static Ref<EntityDropdown> Build(GameObject& object);  // with an entity that lives while it is shown

  void Show(const DropdownOptionList& list, int index);  // any index
  void OnRowSelected(const Ref<VirtualListRow>& row) override;
};

}  // namespace game
