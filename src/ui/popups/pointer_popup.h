#pragma once

#include "ui/tooltips/tooltip.h"

namespace platform {
class RectTransform;
}

namespace game {

/// Content of the tooltip that can be clicked. A click outside of it, or Escape, closes it.
class PointerPopup : public Behaviour {
 public:
  Ref<GameObject> FloatingTextPrefab;  // has a text and an animator
  FIELDS(Behaviour, FloatingTextPrefab)

  static Ref<PointerPopup> Shown();  // none while the tooltip shows something else, or nothing
  bool IsPointerOutside() const;
  static void HideTooltip() { TooltipPresenter::Instance()->Hide(); }
  void ShowFloatingText(std::string_view text);  // at the pointer, as long as its animation lasts
  static Ref<GameObject> FadingTextPrefab();
  void Awake() override;
  void Update() override;

 protected:
  virtual bool ClosesByKey() const;

 private:
  Ref<RectTransform> rectangle;
  int openedIn = 0;           // the frame of the click that opened it
  std::optional<int> screen;  // that the menu showed then
};

}  // namespace game
