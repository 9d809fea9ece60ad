#pragma once

#include "framework/framework.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/view_names.h"
#include "ui/popups/popup_base.h"

namespace game {

/// Makes the object a closed popup that covers its parent. The caller still has to set the animator's clips.
Ref<Animator> MakePopup(GameObject& object);

/// Makes the object a window with an opaque background, which dims everything behind. Set the object's size first.
void MakeWindow(GameObject& object);

/// Makes the window as high as its parts. Set the heights of the parts in their layout elements.
void FitHeight(GameObject& window);

/// Gives the buttons of a column their usual height. The other parts share the rest.
void ShareHeight(GameObject& column);

/// Adds a closed popup in the middle of its parent. The popup's entity exists while the popup is open.
template <class Popup>
Ref<Popup> AddPopupWindow(GameObject& parent, std::string_view name, Vector2 size,
                          const std::function<void(Popup&, GameObject&)>& build) {
  Ref<Popup> popup;
  Ui::Hidden(parent, name, [&](GameObject& window) {
    Ui::Place(window, {0.5f, 0.5f}, {0, 0}, size);
    MakeWindow(window);
    window.AddComponent<CanvasGroup>();
    window.AddComponent<Animator>()->Controller = PopupClips(&Popup::FinishHide);
    Ui::OwnEntity(window);
    window.AddComponent<NamedViewTag>();
    popup = window.AddComponent<Popup>();
    build(*popup, window);
    ShareHeight(window);
  });
  return popup;
}

}  // namespace game
