#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
}

namespace game {

/// The animators of the screens behind a popup: those that are active rest while it is open.
struct PopupBackground {
  static constexpr std::string_view Flag = "Background";
  static void Set(const std::vector<Ref<Animator>>& animators, bool isRunning);
};

/// A window that an animator fades in and out. While it is open, the back action closes it.
class PopupBase : public Behaviour {
 public:
  static constexpr std::string_view BackgroundFlag = PopupBackground::Flag;

  FIELDS(Behaviour)
  std::function<void()> OnHidden;
  bool IsOpen = false;

  void Show(std::vector<Ref<Animator>> background = {});
  virtual void Close();       // does nothing unless it is open
  virtual void Open();        // with every activation
  virtual void FinishHide();  // at the end of the closing clip
  void Hide();                // without the clip
  void CloseAndNotify();      // PopupClosedEvent to its entity
  void RestoreBackgroundAnimators();

  void OnEnable() override { Open(); }
  void OnDisable() override { ReleaseOnDisable(); }

 private:
  void ReleaseOnDisable();
  void SetShown(bool isShown);
  void MarkOpen(bool isOpen) const;  // on its entity, if it has one

  std::vector<Ref<Animator>> backgroundAnimators;
};

}  // namespace game
