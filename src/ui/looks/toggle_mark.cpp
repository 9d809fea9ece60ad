/*
 * Adds a small coloured image to a toggle and compares it with the toggle's state in each frame.
 */
#include "ui/looks/toggle_mark.h"

#include "ui/building/ui_tree.h"

namespace game {

void ToggleMark::AddTo(platform::Toggle& toggle) {
  const Ref<Image> picture = Ui::Picture(*toggle.GetGameObject(), "Mark");
  picture->SetColor({0.45f, 0.85f, 0.5f});
  // Set here too, so the image is right before its first Update.
  picture->SetEnabled(toggle.IsOn());
  Ui::Place(*picture->GetGameObject(), {1, 0.5f}, {-14, 0}, {14, 14});
  picture->GetGameObject()->AddComponent<ToggleMark>()->Toggle = Ref(&toggle);
}

// Disables only the image. The object stays active, so Update keeps running and can show it again.
void ToggleMark::Update() { GetComponent<Image>()->SetEnabled(Toggle->IsOn()); }

}  // namespace game
