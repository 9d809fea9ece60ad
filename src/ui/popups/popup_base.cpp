/*
 * Carries a popup through its life: Show claims the back action and activates the object, Open
 * starts the fade-in, Close starts the fade-out, and FinishHide deactivates the object. IsOpen
 * links these steps, because it tells FinishHide whether the popup was shown again in the
 * meantime. The background animators are switched off while the popup is open and on again when it
 * closes or is disabled.
 */
#include "ui/popups/popup_base.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/menu/back_override.h"
#include "ui/popups/popup_events.h"

namespace game {

void PopupBase::MarkOpen(bool isOpen) const {
  auto holder = GetComponent<EntityBehaviour>();
  if (!holder || !holder->Entity || !holder->Entity->IsAlive()) return;
  if (isOpen) {
    holder->Entity->AddComponentIfAbsent<PopupOpenMarker>();
  } else {
    holder->Entity->RemoveComponentIfPresent<PopupOpenMarker>();
  }
}

// Searches from the last sibling down to the window for the frontmost open one and takes its
// place. With the window at 1 and open siblings at 2 and 3 out of 0 to 4, it moves to 3 and they
// slide to 1 and 2. A closed sibling at 4 stays in front.
void PopupBase::BringToFront(Transform& window) {
  const Ref<Transform> layer = window.Parent();
  for (int place = layer ? layer->ChildCount() - 1 : 0; place > window.GetSiblingIndex(); --place) {
    if (BackOverride::IsOpen(layer->GetChild(place))) return window.SetSiblingIndex(place);
  }
}

void PopupBase::Show(std::vector<Ref<Animator>> background) {
  BackOverride::Take(this, &PopupBase::Close);
  BringToFront(*GetTransform());
  backgroundAnimators = std::move(background);
  IsOpen = true;
  // An active object, such as one still fading out, gets no new OnEnable, so Open is called
  // directly. Otherwise the activation calls it.
  if (GetGameObject()->ActiveInHierarchy()) {
    Open();
  } else {
    GetGameObject()->SetActive(true);
  }
  // An override of Open may already have closed the popup, and a closed popup must not keep the
  // marker.
  if (IsOpen) MarkOpen(true);
}

void PopupBase::SetShown(bool isShown) {
  if (auto animator = GetComponent<Animator>()) animator->SetBool(ShownFlag, isShown);
}

void PopupBase::Open() {
  if (auto group = GetComponentInChildren<CanvasGroup>()) group->Alpha = 0;
  SetShown(true);
  PopupBackground::Set(backgroundAnimators, false);
}

void PopupBase::Close() {
  if (!IsOpen) return;
  BackOverride::Leave(*this);
  IsOpen = false;
  SetShown(false);
  MarkOpen(false);
  RestoreBackgroundAnimators();
}

// The exchange empties the list, so closing and then disabling restores the animators only once.
void PopupBase::RestoreBackgroundAnimators() { PopupBackground::Set(std::exchange(backgroundAnimators, {}), true); }

void PopupBase::ReleaseOnDisable() {
  MarkOpen(false);
  RestoreBackgroundAnimators();
}

void PopupBase::FinishHide() {
  // The popup was shown again during its fade-out, so it fades in instead of being deactivated.
  if (IsOpen) return Open();
  if (OnHidden) OnHidden();
  GetGameObject()->SetActive(false);
}

void PopupBase::Hide() {
  Close();
  FinishHide();
}

void PopupBase::CloseAndNotify() {
  Close();
  if (auto holder = GetComponent<EntityBehaviour>()) {
    EngineAccess::SendEventToBoundEntity<PopupClosedEvent>(holder->Entity);
  }
}

}  // namespace game
