#include "ui/popups/popup_window.h"

namespace game {

Ref<Animator> MakePopup(GameObject& object) {
  Ui::Fill(object);
  object.SetActive(false);
  UiSurface::Window(object);
  object.AddComponent<CanvasGroup>();
  return object.AddComponent<Animator>();
}

}  // namespace game
