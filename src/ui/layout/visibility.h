#pragma once

// What shows, hides and locks parts of a screen.

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace game {

/// Two buttons that are locked together.
class PairedButtons : public Behaviour {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)
};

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

class DualMarkerView : public Behaviour, public IComponent {
 public:
  Ref<Component> FirstMarker, SecondMarker;
  FIELDS(Behaviour, FirstMarker, SecondMarker)

  void SetFirstVisible(bool visible);
  void SetSecondVisible(bool visible);
  void SetBothVisible(bool visible);
};

/// Rows that are kept for the next filling.
class RowList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<Component>> Rows;
  FIELDS(Behaviour, Rows)

  void HideAll();
};

/// For whoever builds a screen: locks everything below its object, and puts each control into an invisible frame that
/// takes the pointer in its place.
class UiRaycastWrapTool : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Run();

 private:
  void Wrap(const Ref<Component>& control);
};

}  // namespace game
