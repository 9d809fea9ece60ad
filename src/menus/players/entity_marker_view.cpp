/*
 * Ties a panel to one entity, marks that entity while the panel is open and turns clicks on two
 * buttons into events. `Show` has to come before `Hide`, which throws without an entity once
 * `Awake` has run. Hiding starts the closing animation; this class does not deactivate the object
 * itself.
 */
#include "menus/players/entity_marker_view.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/entity_marks.h"

namespace game {

static void SetOrHide(Text& label, std::string_view text) {
  label.SetContent(text);
  UiExt::SetActive(label, !text.empty());
}

const std::string& TextSlotView::TextA() const { return LabelA->Content(); }
const std::string& TextSlotView::TextC() const { return LabelC->Content(); }
void TextSlotView::SetTextAOrHide(std::string_view text) { SetOrHide(*LabelA, text); }
void TextSlotView::SetTextOrHide(std::string_view text) { SetOrHide(*LabelB, text); }
void TextSlotView::SetTextCOrHide(std::string_view text) { SetOrHide(*LabelC, text); }
bool TextSlotView::SetIcon(std::string_view key) { return Icon->SetKey(key); }

void EntityMarkerView::Awake() {
  started = true;
  PrimaryButton->OnClick.AddListener(this, &EntityMarkerView::OnPrimaryClicked);
  SecondaryButton->OnClick.AddListener(this, &EntityMarkerView::OnSecondaryClicked);
}

void EntityMarkerView::Show(const std::shared_ptr<IEntity>& entity) {
  Entity = entity;
  GetGameObject()->SetActive(true);
  if (!Entity) ThrowNullReference("entity of a marker");
  Entity->AddComponentIfAbsent<MarkedComponent>();
}

void EntityMarkerView::Hide() {
  GetComponent<Animator>()->SetBool(ShownFlag, false);
  // Before `Awake` and after `OnDestroy` only the animator flag changes, and the entity is left
  // alone.
  if (!started) return;
  if (!Entity) ThrowNullReference("entity of a marker");
  // The entity may have been deleted while the panel was open.
  if (Entity->IsAlive()) Entity->RemoveComponentIfPresent<MarkedComponent>();
}

// Hides before sending, so that a handler finds the entity unmarked and can show the panel again
// without this call closing it.
void EntityMarkerView::OnPrimaryClicked() {
  Hide();
  EntityEvents::SendToBoundEntity<MarkerPrimaryActionEvent>(*this);
}

void EntityMarkerView::OnSecondaryClicked() {
  Hide();
  EntityEvents::SendToBoundEntity<MarkerSecondaryActionEvent>(*this);
}

}  // namespace game
