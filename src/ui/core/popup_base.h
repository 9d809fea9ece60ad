#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
}

namespace game {

/// A window that an animator fades in and out.
class PopupBase : public Behaviour {
 public:
  static constexpr std::string_view BackgroundFlag = "Background";  // of the animators behind it

  FIELDS(Behaviour)
  std::function<void()> OnHidden;
  bool IsOpen = false;

  void Show(std::vector<Ref<Animator>> background = {});
  virtual void Close();       // does nothing unless it is open
  virtual void Open();        // with every activation
  virtual void FinishHide();  // at the end of the closing clip
  void Hide();                // without the clip
  void RestoreBackgroundAnimators();

  void OnEnable() override { Open(); }
  void OnDisable() override { RestoreBackgroundAnimators(); }

 private:
  void SetShown(bool isShown);

  std::vector<Ref<Animator>> backgroundAnimators;
};

}  // namespace game
