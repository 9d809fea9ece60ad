#pragma once

#include "platform/ui/event_data.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

class BaseInputModule;

/// Turns input into events of the objects under the pointer and of the selected one.
///
/// Runs the first enabled input module on its object, or the built-in one when there is none. Errors of handlers are
/// logged.
class EventSystem : public UIBehaviour {
 public:
  bool SendNavigationEvents = true;  // move, submit, cancel
  int PixelDragThreshold = 10;
  bool SubmitsUnseen = true;  // also what the pointer has selected
  FIELDS(UIBehaviour, SendNavigationEvents, PixelDragThreshold, SubmitsUnseen)

  bool ShowsSelection = true;  // keys moved it last, and not the pointer

  static Ref<EventSystem> Current();  // the one enabled first; none without one

  Ref<GameObject> CurrentSelectedGameObject() const { return selected; }
  /// The object that the keys of this frame belong to: it was selected before any of them was answered.
  Ref<GameObject> KeyTarget() const { return keyTarget; }
  void SetSelectedGameObject(const Ref<GameObject>& object, BaseEventData* data = nullptr);  // none clears

  /// All objects at the position of the event, the frontmost first. A raycaster that throws is logged and passed over.
  void RaycastAll(PointerEventData& data, std::vector<RaycastResult>& results) const;

  void OnEnable() override;
  void OnDisable() override;
  void OnApplicationFocus(bool hasFocus) override;  // without the focus there are no events

 protected:
  Transform* MakeTransform() const override { return nullptr; }

 private:
  friend struct UiFrame;
  void Process();
  Ref<BaseInputModule> FindModule();

  Ref<GameObject> selected, keyTarget;
  bool isTelling = false, hasFocus = true;
};

}  // namespace platform
