#pragma once

// What shows, hides and locks parts of a screen.

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/transform.h"

namespace game {

struct UiVisibility {
  // Hidden, it has no size but goes on running.
  static void SetShown(const Component& component, bool shown);
  static void SetParentShown(const Component& component, bool shown);

  static void SetInteractable(const Component& component, bool value);      // the control on its object
  static void SetPairInteractable(const Component& component, bool value);  // the PairedButtons there
};

class ChildSwitcher : public Behaviour {
 public:
  std::vector<Ref<Transform>> Keep;  // never hidden
  FIELDS(Behaviour, Keep)

  void HideAllExcept(std::string_view name);  // that child stays as it is
};

/// Folds away all children but its header.
class CollapsibleGroup : public Behaviour {
 public:
  Ref<Transform> Header, Arrow;
  bool Collapsed = false;
  FIELDS(Behaviour, Header, Arrow, Collapsed)

  void Toggle();
};

}  // namespace game
