#include "ui/popups/popup_window.h"

#include "platform/ui/layout_element.h"

namespace game {

Ref<Animator> MakePopup(GameObject& object) {
  Ui::Fill(object);
  object.SetActive(false);
  UiSurface::Window(object);
  object.AddComponent<CanvasGroup>();
  return object.AddComponent<Animator>();
}

constexpr float ButtonHeight = 44;

void ShareHeight(GameObject& column) {
  column.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  for (int i = 0; i < column.GetTransform()->ChildCount(); ++i) {
    GameObject& part = *column.GetTransform()->GetChild(i)->GetGameObject();
    if (part.GetComponent<LayoutElement>()) continue;
    const auto size = part.AddComponent<LayoutElement>();
    part.GetComponent<Button>() ? size->SetPreferredHeight(ButtonHeight) : size->SetFlexibleHeight(1);
  }
}

}  // namespace game
