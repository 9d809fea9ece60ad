#pragma once

#include "framework/framework.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/popups/popup_base.h"

namespace game {

/// Makes the object a closed popup that covers its parent. The clips of the animator are still to be set.
Ref<Animator> MakePopup(GameObject& object);

/// Makes the object, which has its size already, a column on a dense surface that dims all that lies behind.
void MakeWindow(GameObject& object);

/// Makes the window as high as its parts ask to be; their own heights stand in their layout elements.
void FitHeight(GameObject& window);

/// Buttons of a column keep the height of a button; the rest shares what is left.
void ShareHeight(GameObject& column);

/// Adds a closed popup of this class: a column in the middle of its parent, with an entity while it is open.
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
    popup = window.AddComponent<Popup>();
    build(*popup, window);
    ShareHeight(window);
  });
  return popup;
}

}  // namespace game
