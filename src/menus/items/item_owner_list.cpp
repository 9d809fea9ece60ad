/*
 * Fills a dropdown of vehicles and settles which one it starts with. Rebuild replaces the rows and
 * passes the enabled entries through IsPreferred one after another to find the start entry, while
 * OnRowSelected handles a later choice by the player. The model carries each HolderEntry in a box,
 * and HolderRow unboxes it to draw its row.
 */
#include "menus/items/item_owner_list.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"

namespace game {

REGISTER(BorrowedSlotComponent);

// The first candidate wins by default. After that, an own vehicle replaces only another own one,
// so the later of two own vehicles is kept, and another user's vehicle needs the Id stored in
// GroupEntity.
bool ItemOwnerList::IsPreferred(const HolderEntry& candidate, const HolderEntry* current) {
  if (!current) return true;
  const IEntity& user = CurrentUser::Required();
  auto isOwn = [&](const HolderEntry& entry) { return PartOf<ItemHolder>(*entry.Holder).UserId == user.Id(); };
  if (isOwn(candidate)) return isOwn(*current);
  auto* borrowed = user.TryGetComponentOf<BorrowedSlotComponent>();
  return borrowed && borrowed->GroupEntity == candidate.Holder->Id();
}

void ItemOwnerList::Rebuild(const std::vector<HolderEntry>& entries) {
  Model->Clear();
  const HolderEntry* chosen = nullptr;
  for (const HolderEntry& entry : entries) {
    if (entry.Enabled && IsPreferred(entry, chosen)) chosen = &entry;
  }
  Model->AddRangeAndSelect(entries, chosen ? Boxed(*chosen) : Boxed());
  // If no entry is enabled, the selection is an empty box and the label keeps its former text.
  if (chosen) Label->SetContent(chosen->Name);
}

void ItemOwnerList::OnRowSelected(const Ref<VirtualListRow>& row) {
  const std::string name = row->Data.As<HolderEntry>().Name;  // a copy, because the callback may refill the list
  DropdownPopup::OnRowSelected(row);
  Label->SetContent(name);
}

Ref<GameObject> HolderRow::Prefab() {
  return GameObject::Prefab("HolderRow", [](GameObject& object) {
    Ui::Fill(object);
    auto row = object.AddComponent<HolderRow>();
    Ui::Child(object, "Line", [&](GameObject& line) {
      Ui::Inset(line, Gap::Inside, Gap::Inside);
      BoxLayout::Line(line);
      row->Title = Ui::Label(line, "Title");
      BoxLayout::TakeRest(*row->Title->GetGameObject());
      row->Detail = Ui::Note(line, "Detail");
      for (const auto& text : {row->Title, row->Detail}) text->SetLineBreaks(false);  // a row is one line high
    });
  });
}

void HolderRow::FillRow(const HolderEntry& entry) {
  Title->SetContent(entry.Name);
  const std::string format = LocalizedKey{"items.owner.parts"}.Text();
  // In the localized format, {0} and {1} are the hull's name and level, {2} and {3} the weapon's.
  Detail->SetContent(FormatText(format, entry.TextA, entry.NumberA, entry.TextB, entry.NumberB));
}

}  // namespace game
