/*
 * Wraps a legacy InputField or a MeshInputField, so that callers read, write and focus either one
 * through the same calls. Awake takes over the placeholder label and subscribes to the field. From
 * then on, changes of the text switch the placeholder on or off and leave as events through Tell.
 * The two lookup methods keep what they find, and Field chooses between them.
 */
#include "ui/text_input/input_field_adapter.h"

#include "framework/engine/event_dispatch.h"
#include "platform/animation/animator.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/text_input/text_focus.h"
#include "ui/text_input/text_input_events.h"

namespace game {

Ref<InputFieldAdapter> InputFieldAdapter::Build(GameObject& object, std::string_view placeholderKey) {
  // The field has to exist before the adapter's Awake, which looks it up and subscribes to it.
  Ui::MakeInput(object, placeholderKey);
  auto adapter = object.AddComponent<InputFieldAdapter>();
  adapter->HintAnimator = object.AddComponent<Animator>();
  adapter->HintAnimator->Controller = ControlLook::WarningClips(HintFlag);
  adapter->TmpHintLabel = Ui::Label(object, "Hint");
  adapter->TmpHintLabel->SetColor(UiSurface::Warning);
  adapter->TmpHintLabel->GetRectTransform()->SetAnchoredPosition({0, -38});  // below the field
  Ui::OwnEntity(object);
  object.AddComponent<InputRefocusOnDoubleClick>()->Adapter = adapter;
  return adapter;
}

Ref<InputField> InputFieldAdapter::LegacyField() {
  // A MeshInputField is also an InputField, so the plain lookup would find it too. The check keeps
  // this method null for such objects, and UsesLegacyField depends on that.
  if (!legacyField && !GetComponent<MeshInputField>()) legacyField = GetComponent<InputField>();
  return legacyField;
}

Ref<MeshInputField> InputFieldAdapter::TmpField() {
  if (!tmpField) tmpField = GetComponent<MeshInputField>();
  return tmpField;
}

Ref<InputField> InputFieldAdapter::Field() { return UsesLegacyField() ? LegacyField() : Ref<InputField>(TmpField()); }
Ref<GameObject> InputFieldAdapter::FieldObject() { return Field()->GetGameObject(); }
std::string InputFieldAdapter::Text() { return Field()->Text(); }
void InputFieldAdapter::SetText(std::string_view text) { Field()->SetText(text); }

void InputFieldAdapter::SetHint(std::string_view text) {
  HintText = text;
  HintAnimator->SetBool(HintFlag, !HintText.empty());
  (UsesLegacyField() ? LegacyHintLabel : TmpHintLabel)->SetContent(HintText);
}

bool InputFieldAdapter::SetPlaceholderText(std::string_view text) {
  if (!placeholder) TakeOverPlaceholder();
  auto label = placeholder;
  // A mesh field keeps its own placeholder, because TakeOverPlaceholder only handles legacy
  // fields.
  if (auto field = TmpField(); !label && field && field->Placeholder()) {
    label = field->Placeholder()->GetComponent<platform::Text>();
  }
  if (label) label->SetContent(text);
  return static_cast<bool>(label);
}

void InputFieldAdapter::TakeOverPlaceholder() {
  auto field = LegacyField();
  auto* label = field ? dynamic_cast<platform::Text*>(field->Placeholder().Pointer()) : nullptr;
  if (!label) return;
  placeholder = label;
  // Detached from the field, so that only the adapter decides when the label is visible: here
  // once, and later in OnTextChanged.
  field->SetPlaceholder(nullptr);
  placeholder->SetEnabled(true);
  UiExt::SetActive(placeholder, field->Text().empty());
}

void InputFieldAdapter::Awake() {
  Initialise();
  Subscribe();
}

void InputFieldAdapter::Initialise() {
  if (auto field = TmpField()) field->CaretBlinkRate = 0;
  TakeOverPlaceholder();
}

void InputFieldAdapter::Subscribe() {
  auto field = Field();
  if (!field) return;
  field->OnValueChanged.AddListener(this, &InputFieldAdapter::OnTextChanged);
  if (!UsesLegacyField()) field->OnEndEdit.AddListener(this, &InputFieldAdapter::OnEditEnded);
}

void InputFieldAdapter::OnTextChanged(const std::string& text) {
  if (placeholder) UiExt::SetActive(placeholder, text.empty());
  Tell(InputTextChangedEvent());
}

void InputFieldAdapter::OnEditEnded(const std::string& text) {
  if (text.empty()) return;
  // Listeners get the changed event again before the end event, so they have handled the final
  // text by then.
  OnTextChanged(text);
  Tell(InputEditEndedEvent());
}

void InputFieldAdapter::Tell(EcsEvent&& event) {
  auto target = Entity ? Entity : WidgetTree::EntityAround(*this);
  if (target) EventDispatch::Schedule(event, target.get());
}

void InputFieldAdapter::FocusNextFrame(std::function<void()> then) { StartCoroutine(Focus(std::move(then))); }

Routine InputFieldAdapter::Focus(std::function<void()> then) {
  co_await EndOfFrame();
  // Reads the stored references, which the lookups during Awake have filled. The callback runs
  // even if neither is set.
  if (tmpField) {
    tmpField->Select();
  } else if (legacyField) {
    legacyField->Select();
  }
  if (then) then();
}

void PivotNudge::Start() {
  auto rect = Adapter->LegacyField()->GetRectTransform();
  // The pivot is a fraction of the rectangle's size: an offset of 0.5 moves a field that is 40
  // units high by 20 units.
  rect->SetPivot(rect->Pivot() + Vector2(0, PivotOffsetY));
}

}  // namespace game
