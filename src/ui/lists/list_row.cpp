/*
 * Implements list rows and the content inside them. A click reaches SelectAndNotify, which tells
 * the parents, selects the row and then informs its content; entity content marks its entity and
 * sends an event to it. Data goes the same way, from the row to its content. KeyedItemList keeps
 * rows both in order and by their data.
 */
#include "ui/lists/list_row.h"

#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/layout_element.h"
#include "services/boot/engine_access.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/ui_surface.h"

namespace game {

const int VirtualListRow::SelectedHash = Animator::StringToHash("Selected");
const int VirtualListRow::HighlightedHash = Animator::StringToHash("Highlighted");

Ref<VirtualListRow> VirtualListRow::Prefab() {
  auto prefab = GameObject::Prefab("ListRow", [](GameObject& object) {
    UiSurface::Control(object);
    ControlLook::AddTo(object);  // also highlights the row under the pointer
    // The reference is to the animator's own controller, so the parameter declared next is added
    // to that one.
    Controller& clips = object.AddComponent<Animator>()->Controller = ControlLook::ClipsFor("Selected");
    clips.Declare("Highlighted", AnimatorParameterType::Bool);
    object.AddComponent<LayoutElement>()->SetMinWidth(100);
    auto row = object.AddComponent<VirtualListRow>();
    ClickedControls::Add<Button>(object)->OnClick.Wire(row, &VirtualListRow::SelectAndNotify, true);
    row->Container = Ui::Child(object, "Container")->GetTransform();
  });
  return prefab->GetComponent<VirtualListRow>();
}

void VirtualListRow::SetContent(const Ref<Transform>& content) {
  content->SetParent(Container, false);
  UiExt::SetActive(content, false);  // OnEnable must run again with the new parent
  UiExt::SetActive(content, true);
  Content = content->GetComponent<IListRowContent>();
}

Ref<RectTransform> VirtualListRow::ContentChild() const {
  // Gives null unless the container has exactly one child.
  return Container->ChildCount() == 1 ? WidgetTree::RectOf(Container->GetChild(0)) : nullptr;
}

// Content that is set later does not receive the stored data by itself, so call SetContent first.
void VirtualListRow::SetData(const Boxed& data) {
  Data = data;
  if (Content) Content->SetData(data);
}

void VirtualListRow::SelectAndNotify(bool notify) {
  // This reference shows after the event whether the row still exists, which a plain this could
  // not.
  Ref<VirtualListRow> self = this;
  if (notify) SendUpwards(RowSelected{self});
  if (!self) return;  // null if a receiver has destroyed this row
  Select();
  if (Content) Content->OnSelected();
}

void VirtualListRow::SetAnimatorBool(int hash, bool value) {
  if (!animator) animator = GetComponent<Animator>();
  // A value that arrives while the animator is inactive is dropped here, not stored for later.
  if (animator && animator->IsActiveAndEnabled()) animator->SetBool(hash, value);
}

void VirtualListRow::OnPointerDown(PointerEventData*) {
  if (NotifyActivation) SendUpwards(RowActivated{this});
}

void VirtualListRow::OnPointerClick(PointerEventData* data) {
  // A third quick click has count 3 and sends the event again.
  if (data && data->ClickCount > 1) SendUpwards(RowDoubleClicked{this});
}

void ListEntityContent::SetData(const Boxed& data) {
  auto entity = data ? data.As<std::shared_ptr<IEntity>>() : nullptr;
  // The same entity again changes nothing. Empty data counts as a null entity, so it clears the
  // content if one was shown.
  if (entity == Entity) return;
  Entity = entity;
  OnEntityChanged(entity);
}

void ListEntityContent::OnSelected() {
  auto entity = Entity;
  if (!entity) return;
  // The component is added before the event is sent, so receivers already find the entity
  // selected.
  entity->AddComponentIfAbsent<ListSelectedComponent>();
  EngineAccess::SendEvent(RowSelectedEvent(), *entity);
}

void KeyedItemList::Add(const Ref<VirtualListRow>& card) {
  // The row's data is its key, so it must be set before the row is added.
  byKey.Add(card->Data, card);
  items.push_back(card);
}

void KeyedItemList::RemoveKey(const Boxed& key) {
  auto* card = byKey.Find(key);
  if (!card) return;
  // The pointer leads into the map, so the row must leave the list before its map entry is
  // removed.
  std::erase(items, *card);
  byKey.Remove(key);
}

}  // namespace game
