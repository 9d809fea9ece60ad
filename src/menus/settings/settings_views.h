#pragma once

#include "framework/component.h"

namespace platform {
class Selectable;
}  // namespace platform

namespace game {

/// The buttons and hints below the graphics page. Its entity is also the entity of the page.
class GraphicsPanelFooter : public Behaviour, public IComponent {
 public:
  Ref<GameObject> ChangedObjectA, ChangedObjectB, ResetObject, QualityChangedObject;
  // Hints that the quality level is higher than advised: for a selected level, and for the level in use.
  Ref<GameObject> AboveDetectedObject, AboveDetectedActiveObject;
  FIELDS(Behaviour, ChangedObjectA, ChangedObjectB, ResetObject, QualityChangedObject, AboveDetectedObject,
         AboveDetectedActiveObject)
  bool QualityChanged = false;

  void ShowChanged(bool qualityChanged, bool anyChanged);
  void ShowAboveDetected(bool above, bool isCurrent);
  void ShowReset(bool show) { ResetObject->SetActive(show); }
  void SetQualityChanged(bool value);
};

/// Names the graphics flag that the toggle on the same object changes.
class GraphicsFlagToggle : public Behaviour, public IComponent {
 public:
  int Flag = 0;
  FIELDS(Behaviour, Flag)
};

/// A row that is only used with custom graphics. Needs a canvas group, and a tooltip that explains this.
class CustomGraphicsRow : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  void SetAvailable(bool available);
};

/// The controls of the frame-rate limit.
class FrameRateRowView : public Behaviour, public IComponent {
 public:
  Ref<Selectable> First, Second;
  FIELDS(Behaviour, First, Second)

  void SetInteractable(bool interactable);
};

class ClosablePanel : public Behaviour {
 public:
  Ref<GameObject> Panel, Extra;
  FIELDS(Behaviour, Panel, Extra)

  void Open() { Panel->SetActive(true); }
  bool Close();  // returns whether the panel was open
};

struct ISettingsRowWidget {
  virtual Boxed Handle(const Boxed& first, const Boxed& second) = 0;

 protected:
  ~ISettingsRowWidget() = default;
};

/// Lets the buttons of a page reach its rows by number.
class SettingsRowHub : public Behaviour {
 public:
  std::vector<Ref<ISettingsRowWidget>> Widgets;
  FIELDS(Behaviour, Widgets)

  Boxed Forward(int row, const Boxed& first, const Boxed& second = {}) {
    return At(Widgets, row)->Handle(first, second);
  }
};

}  // namespace game
