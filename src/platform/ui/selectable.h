#pragma once

#include "platform/ui/event_handlers.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

class Selectable;

enum class NavigationMode { None, Horizontal, Vertical, Automatic, Explicit };

/// Says which widget the arrow keys select next.
struct Navigation {
  NavigationMode Mode = NavigationMode::Automatic;
  bool Wrap = false;                      // from the last widget, the arrow key leads to the first
  Ref<Selectable> Up, Down, Left, Right;  // only used by the mode Explicit
  RECORD(Mode, Wrap, Up, Down, Left, Right)
};

/// Base class of the widgets.
class Selectable : public UIBehaviour,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public ISelectHandler,
                   public IDeselectHandler,
                   public IMoveHandler {
  bool interactable = true;
  platform::Navigation navigation;

 public:
  FIELDS(UIBehaviour, interactable, navigation)

  bool Interactable() const { return interactable; }  // only this widget's own flag
  void SetInteractable(bool value);                   // false also deselects the widget
  virtual bool IsInteractable() const;                // also checks the canvas groups above
  virtual void Select();

  const platform::Navigation& Navigation() const { return navigation; }
  void SetNavigation(const platform::Navigation& value) { navigation = value; }
  virtual Ref<Selectable> FindSelectableOnUp() const { return FindOn(MoveDirection::Up); }
  virtual Ref<Selectable> FindSelectableOnDown() const { return FindOn(MoveDirection::Down); }
  virtual Ref<Selectable> FindSelectableOnLeft() const { return FindOn(MoveDirection::Left); }
  virtual Ref<Selectable> FindSelectableOnRight() const { return FindOn(MoveDirection::Right); }

  void OnPointerEnter(PointerEventData* data) override {}
  void OnPointerExit(PointerEventData* data) override {}
  void OnPointerDown(PointerEventData* data) override;  // selects the widget
  void OnPointerUp(PointerEventData* data) override {}
  void OnSelect(BaseEventData* data) override {}
  void OnDeselect(BaseEventData* data) override {}
  void OnMove(AxisEventData* data) override;

  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Selectable> FindOn(MoveDirection direction) const;
};

}  // namespace platform
