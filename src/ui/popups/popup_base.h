#pragma once

#include "framework/framework.h"
#include "ui/animation/popup_background.h"

namespace platform {
class Animator;
}

namespace game {

/// Base class for windows that fade in and out. The back action closes an open window.
class PopupBase : public Behaviour {
 public:
  static constexpr std::string_view BackgroundFlag = PopupBackground::Flag;

  FIELDS(Behaviour)
  std::function<void()> OnHidden;
  bool IsOpen = false;

  void Show(std::vector<Ref<Animator>> background = {});
  virtual void Close();       // does nothing unless the popup is open
  virtual void Open();        // called each time the object is activated
  virtual void FinishHide();  // called at the end of the fade-out
  void Hide();                // closes without a fade-out
  void CloseAndNotify();      // closes, and sends a PopupClosedEvent to the popup's entity
  void RestoreBackgroundAnimators();
  /// Moves a window, or the parent of several windows, in front of all open windows that have the same parent. The back
  /// action closes the window that was shown last, so this window must be visible.
  static void BringToFront(Transform& window);

  void OnEnable() override { Open(); }
  void OnDisable() override { ReleaseOnDisable(); }

 private:
  void ReleaseOnDisable();
  void SetShown(bool isShown);
  void MarkOpen(bool isOpen) const;  // marks the popup's entity, if there is one

  std::vector<Ref<Animator>> backgroundAnimators;
};

}  // namespace game
