#pragma once

// Helpers that show, hide, enable and disable parts of a screen.

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/transform.h"

namespace game {

struct UiVisibility {
  // Hides an object by setting its scale to 0. The object stays active.
  static void SetShown(const Component& component, bool shown);
  static void SetParentShown(const Component& component, bool shown);

  static void SetInteractable(const Component& component, bool value);      // needs a Selectable on the same object
  static void SetPairInteractable(const Component& component, bool value);  // needs PairedButtons on the same object
};

class ChildSwitcher : public Behaviour {
 public:
  std::vector<Ref<Transform>> Keep;  // never hidden
  FIELDS(Behaviour, Keep)

  void HideAllExcept(std::string_view name);  // does not change the child with this name
};

/// Shows or hides all children except the header.
class CollapsibleGroup : public Behaviour {
 public:
  Ref<Transform> Header, Arrow;
  bool Collapsed = false;
  FIELDS(Behaviour, Header, Arrow, Collapsed)

  void Toggle();
};

}  // namespace game
