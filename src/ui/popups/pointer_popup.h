#pragma once

#include "ui/tooltips/tooltip.h"

namespace platform {
class RectTransform;
}

namespace game {

/// Shows a tooltip with controls that can be clicked. A click outside of the tooltip or the Escape key closes it.
class PointerPopup : public Behaviour {
 public:
  Ref<GameObject> FloatingTextPrefab;  // needs a text and an animator
  FIELDS(Behaviour, FloatingTextPrefab)

  static Ref<PointerPopup> Shown();  // null unless the tooltip shows a PointerPopup
  bool IsPointerOutside() const;
  static void HideTooltip() { TooltipPresenter::Instance()->Hide(); }
  void ShowFloatingText(std::string_view text);  // shows a text at the pointer for the length of its animation
  static Ref<GameObject> FadingTextPrefab();
  void Awake() override;
  void Update() override;

 protected:
  virtual bool ClosesByKey() const;

 private:
  Ref<RectTransform> rectangle;
  int openedIn = 0;           // frame of the click that opened the popup
  std::optional<int> screen;  // screen of the menu when the popup was opened
};

}  // namespace game
