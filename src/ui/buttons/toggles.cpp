/*
 * Connects toggles and selectable items to entities, listeners and each other. LabeledToggle and
 * EntityToggle report changes as events to entities, while ToggleRelay keeps a component on its
 * model in step with the toggle. EntityToggleGroup listens to its members and turns the others off
 * when one goes on. SelectableItem does without a group and shares one static Current instead.
 */
#include "ui/buttons/toggles.h"

#include "platform/animation/animator.h"
#include "platform/ui/toggle.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/toggle_events.h"

namespace game {

Ref<LabeledToggle> LabeledToggle::Build(GameObject& object, std::string_view key) {
  auto toggle = object.AddComponent<LabeledToggle>();
  toggle->Toggle = Ui::MakeCheckbox(object, key);
  toggle->TmpLabel = object.GetComponentInChildren<platform::Text>(true);
  Ui::OwnEntity(object);
  return toggle;
}

std::string LabeledToggle::Text() const { return (Label ? Label : TmpLabel)->Content(); }
void LabeledToggle::SetText(std::string_view text) { (Label ? Label : TmpLabel)->SetContent(text); }
bool LabeledToggle::IsOn() const { return Toggle->IsOn(); }
void LabeledToggle::SetIsOn(bool value) { Toggle->SetIsOn(value); }

void LabeledToggle::Awake() {
  RememberState();
  Subscribe();
}

void LabeledToggle::Subscribe() { Toggle->OnValueChanged.AddListener(this, &LabeledToggle::OnToggled); }

void LabeledToggle::OnToggled(bool isOn) {
  // The bound entity has priority. The one above is looked up anew at each change, so it may
  // differ after the toggle has moved to another parent.
  auto target = Entity ? Entity : WidgetTree::EntityAround(*this);
  isOn ? EngineAccess::SendEventToBoundEntity<ToggleOnEvent>(target)
       : EngineAccess::SendEventToBoundEntity<ToggleOffEvent>(target);
}

Ref<Toggle> ToggleRelay::Toggle() const { return GetComponent<platform::Toggle>(); }
void ToggleRelay::TurnOff() { Toggle()->SetIsOn(false); }
void ToggleRelay::Start() { Toggle()->SetGroup(GetComponentInParent<ToggleGroup>()); }

void ToggleRelay::Apply() {
  if (auto model = Model) {
    // Removing first means that a repeated Apply with the toggle still on does not add the
    // component twice.
    model->RemoveComponentIfPresent<ToggleOnComponent>();
    if (Toggle()->IsOn()) model->AddComponentOf<ToggleOnComponent>();
  }
  Changed.Invoke(Toggle()->IsOn());
}

void EntityToggle::SetOn(bool on) {
  if (on == IsOn) return;
  // Listeners run before IsOn changes and still read the old value. In a group, the other members
  // are therefore turned off before this toggle sends its own event and shows its indicator.
  Changed.Invoke(this, on);
  on ? EngineAccess::SendEventToOwnEntity<EntityToggleOnEvent>(Entity)
     : EngineAccess::SendEventToOwnEntity<EntityToggleOffEvent>(Entity);
  IsOn = on;
  Indicator->SetActive(on);
}

void EntityToggleGroup::Register(const Ref<EntityToggle>& toggle) {
  members.push_back(toggle);
  toggle->Changed.AddListener(this, &EntityToggleGroup::OnMemberChanged);
  toggle->Clicked.AddListener(this, &EntityToggleGroup::OnMemberClicked);
}

void EntityToggleGroup::Unregister(const Ref<EntityToggle>& toggle) {
  if (auto found = std::find(members.begin(), members.end(), toggle); found != members.end()) members.erase(found);
}

void EntityToggleGroup::OnMemberChanged(const Ref<EntityToggle>& toggle, bool on) {
  // Turning the others off raises Changed again with false; this return ends that chain.
  if (!on) return;
  // Works on a copy, because listeners of a member may call Unregister and change the list during
  // the loop.
  for (auto& member : std::vector(members)) {
    if (member && member != toggle) member->SetOn(false);
  }
}

void ToggleGroupSet::Switch(bool on) {
  for (auto& object : ShownObjects) object->SetActive(on);
  for (auto& control : Controls) control->SetInteractable(on);
  // Runs last, so an object that is in both lists ends up hidden when `on` is true.
  for (auto& object : HiddenObjects) object->SetActive(!on);
}

PerRun<Ref<SelectableItem>> SelectableItem::Current;

void SelectableItem::Select() {
  Ref<SelectableItem> previous = *Current;
  if (previous) previous->SetFlag(SelectedFlag, false);
  // With A selected, selecting B clears A's flag and sets B's. Selecting B again clears its flag
  // and leaves Current null.
  Current = Ref<SelectableItem>(previous == this ? nullptr : this);
  if (*Current) SetFlag(SelectedFlag, true);
}

void SelectableItem::SetFlag(std::string_view flag, bool value) { GetComponent<Animator>()->SetBool(flag, value); }

}  // namespace game
