/*
 * Opens and closes a text window whose clips follow the animator's ShownFlag. ShowText takes the
 * back action, fills the label and raises the flag. The button and the cancel key both end in
 * Close, which hides the window and then schedules an event for its entity.
 */
#include "ui/popups/text_popup.h"

#include "framework/engine/engine.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "services/application/input_names.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/back_override.h"
#include "ui/popups/popup_window.h"

namespace game {

void TextPopupView::ShowText(std::string_view text) {
  BackOverride::Take(this, &TextPopupView::Close);
  Label->SetContent(text);
  GetGameObject()->SetActive(true);
  // The last closing has cleared this flag.
  if (auto animator = GetComponent<Animator>()) animator->SetBool(ShownFlag, true);
}

bool TextPopupView::Close() {
  Hide();
  auto holder = GetComponent<EntityBehaviour>();
  // A popup without an entity is hidden all the same, but no event goes out and the caller gets
  // false.
  if (!holder || !holder->Entity) return false;
  Service->GetEngine().ScheduleEventOfType<TextPopupClosedEvent>(*holder->Entity);
  return true;
}

void TextPopupView::Hide() {
  // Gives back what ShowText took, so PollCancel no longer reacts once the popup is hidden.
  BackOverride::Leave(*this);
  GetComponent<Animator>()->SetBool(ShownFlag, false);
}

void TextPopupView::BindButton() {
  CloseButton->OnClick.AddListener([self = Ref<TextPopupView>(this)] { self->Close(); });
}

void TextPopupView::PollCancel() {
  // The key alone is not enough: the popup must also hold the back action, or a press meant for
  // something else would close it.
  if (InputNames::Button2Down() && BackOverride::IsTakenBy(*this)) Close();
}

Ref<GameObject> TextPopupPrefab() {
  return GameObject::Prefab("TextPopup", [](GameObject& popup) {
    Ui::Place(popup, {0.5f, 0.5f}, {}, {600, 0});
    MakeWindow(popup);
    FitHeight(popup);
    popup.AddComponent<CanvasGroup>();
    Controller& clips = popup.AddComponent<Animator>()->Controller;
    clips.State("Hidden");
    clips.State("Open", 0.3f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
    // Starts from Open only, so a popup that has never been opened, whose flag is also unset, does
    // not run the closing clip.
    clips.State("Closing", 0.2f).From("Open").Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
    auto view = popup.AddComponent<TextPopupView>();
    view->Label = Ui::Label(popup, "Text");
    view->CloseButton = Ui::AddButton(popup, "Close", "navClose");
    popup.SetActive(false);
  });
}

}  // namespace game
