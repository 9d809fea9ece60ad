#pragma once

#include "ui/dropdowns/dropdown.h"
#include "ui/dropdowns/option_entities.h"

namespace game {

/// Shows the captions of the options that its entity has in a DropdownOptionList.
class EntityDropdown : public OptionDropdown, public IComponent {
 public:
  FIELDS(OptionDropdown)

  /// Makes the object a dropdown. The dropdown's entity exists while the dropdown is visible.
  static Ref<EntityDropdown> Build(GameObject& object);

  void Show(const DropdownOptionList& list, int index);  // shows no text if `index` has no option
  void OnRowSelected(const Ref<VirtualListRow>& row) override;
};

}  // namespace game
