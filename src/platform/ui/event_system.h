#pragma once

#include "platform/ui/event_data.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

class BaseInputModule;

/// Sends input events to the objects under the pointer and to the selected object.
///
/// Runs the first enabled input module on its object, or else the built-in module. Errors of handlers are logged.
class EventSystem : public UIBehaviour {
 public:
  bool SendNavigationEvents = true;  // for move, submit and cancel
  int PixelDragThreshold = 10;
  bool SubmitsUnseen = true;  // the submit key also works for a control that the player has selected with the pointer
  FIELDS(UIBehaviour, SendNavigationEvents, PixelDragThreshold, SubmitsUnseen)

  bool ShowsSelection = true;  // the selection was last moved by keys, not by the pointer

  static Ref<EventSystem> Current();  // the system that was enabled first, or null

  Ref<GameObject> CurrentSelectedGameObject() const { return selected; }
  /// Returns the object that was selected at the beginning of the frame. The keys of this frame are meant for this
  /// object.
  Ref<GameObject> KeyTarget() const { return keyTarget; }
  /// Selects an object. Null clears the selection.
  void SetSelectedGameObject(const Ref<GameObject>& object, BaseEventData* data = nullptr);

  /// Finds all objects at the event's position, the front one first. If a raycaster throws, logs the error and
  /// continues.
  void RaycastAll(PointerEventData& data, std::vector<RaycastResult>& results) const;

  void OnEnable() override;
  void OnDisable() override;
  void OnApplicationFocus(bool hasFocus) override;  // without the focus, no events are sent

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
