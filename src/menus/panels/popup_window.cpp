/*
 * Divides the height of a column: buttons get a fixed height, the other children share what is
 * left with equal weight, and a child that already has a LayoutElement keeps its settings.
 */
#include "menus/panels/popup_window.h"

#include "platform/ui/layout_element.h"

namespace game {

constexpr float ButtonHeight = 44;

void ShareHeight(GameObject& column) {
  // Forced expansion would stretch the buttons beyond their preferred height.
  column.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  for (int i = 0; i < column.GetTransform()->ChildCount(); ++i) {
    GameObject& part = *column.GetTransform()->GetChild(i)->GetGameObject();
    if (part.GetComponent<LayoutElement>()) continue;
    const auto size = part.AddComponent<LayoutElement>();
    part.GetComponent<Button>() ? size->SetPreferredHeight(ButtonHeight) : size->SetFlexibleHeight(1);
  }
}

}  // namespace game
