/*
 * Builds a notice from a prefab and an entity, replacing the previous one. Show clears the old
 * state and runs Open at once or after 0.2 seconds. Open creates the content, but the animator's
 * flag waits until the label has a text. Clicks are sent on to the entity of the content.
 */
#include "ui/popups/toast_panel.h"

#include "framework/engine/engine.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "ui/entities/popup_builder.h"
#include "ui/text/text_label_adapter.h"

namespace game {

void ToastPanel::Awake() { animator = GetComponent<Animator>(); }

void ToastPanel::Show(EntityId data, bool delayed) {
  // Drops an Open still waiting from an earlier Show. It would otherwise build content a second
  // time, and the reference to the first would be lost.
  CancelInvoke();
  Data = data;
  IsOpen = false;
  if (Content) Destroy(Content);
  ClearFlags();
  if (delayed) {
    InvokeAfter(0.2f, &ToastPanel::Open);
  } else {
    Open();
  }
}

void ToastPanel::Open() {
  IsOpen = true;
  Content = Instantiate(ContentPrefab);
  Content = PopupBuilder::Init(Data, Content, "", false).SetPanelFlag().Show();
  auto label = Content->GetComponentInChildren<TextLabelAdapter>();
  // The text may arrive after the content is built. An empty label is therefore watched, and its
  // first change opens the panel.
  if (label->Text().empty()) {
    label->OnTextChanged.AddListener(this, &ToastPanel::OnContentTextChanged);
  } else {
    OnContentTextChanged();
  }
  Content->GetTransform()->SetParent(Parent, false);
  Content->GetComponentInChildren<Button>()->OnClick.AddListener(this, &ToastPanel::SendClick);
}

void ToastPanel::OnContentTextChanged() {
  auto label = Content->GetComponentInChildren<TextLabelAdapter>();
  // One change is enough, so later texts do not set the flag again.
  label->OnTextChanged.RemoveListener(this, &ToastPanel::OnContentTextChanged);
  animator->SetBool(OpenFlag, true);
}

void ToastPanel::SendClick() {
  if (auto entity = Content->GetComponent<EntityBehaviour>()->Entity) {
    EngineService->GetEngine().ScheduleEventOfType<ToastClickedEvent>(*entity);
  }
}

void ToastPanel::Hide() {
  // Without this, a delayed Open could still run after hiding. The content itself stays until the
  // next Show destroys it.
  CancelInvoke();
  ClearFlags();
  GetComponent<CanvasGroup>()->Alpha = 0;
}

void ToastPanel::ClearFlags() {
  animator->SetBool(OpenFlag, false);
  animator->SetBool(SecondFlag, false);
}

}  // namespace game
