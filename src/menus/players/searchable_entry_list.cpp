/*
 * Shows the entries whose names contain a text in recycled cells, and each cell opens a panel for
 * one id. `Entries` holds the full set and `Filtered` the part on display; cell indexes refer to
 * `Filtered`. The owner fills `Entries` and then calls `ApplyFilter`, which rebuilds `Filtered`
 * and clears the cells, and `ShowCell` later gives a cell the id at its index.
 */
#include "menus/players/searchable_entry_list.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/building/ui_tree.h"
#include "ui/entities/popup_builder.h"
#include "ui/lists/auto_scroll.h"
#include "ui/looks/ui_surface.h"
#include "ui/popups/toast_panel.h"

namespace game {

Controller SearchableEntryCell::UnfoldingClips() {
  // Scales the height alone, so a cell opens downwards or upwards at its full width.
  const auto unfold = [](GameObject& cell, float t) { cell.GetTransform()->SetLocalScale({1, t, 1}); };
  Controller clips = Clips();
  clips.State("Folded").Unless(ToastPanel::OpenFlag).Write(&CanvasGroup::Alpha, 0, 0);
  clips.State("Unfolding", 0.15f).When(ToastPanel::OpenFlag).Write(&CanvasGroup::Alpha, 0, 1).Write(unfold);
  clips.Declare(ToastPanel::SecondFlag, AnimatorParameterType::Bool);
  return clips;
}

Ref<SearchableEntryCell> SearchableEntryCell::Prefab() {
  return Ui::Prefab<SearchableEntryCell>("SearchableEntry", [](SearchableEntryCell& cell, GameObject& object) {
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>()->Controller = UnfoldingClips();
    cell.Content = object.AddComponent<ToastPanel>();
    cell.Content->ContentPrefab = SubjectPopupPrefab();
    cell.Content->Parent = object.GetTransform();
  });
}

// The cell keeps no id of its own but reads the one that its panel holds.
EntityId SearchableEntryCell::Id() const { return Content->Data; }

void SearchableEntryCell::ShowEntryPopup(EntityId id, bool delayed) {
  // Cells are reused, so flags left by an earlier entry are reset before the panel shows the new
  // one.
  const Ref<Animator> clips = Content->GetComponent<Animator>();
  clips->SetBool(RemovingFlag, false);
  clips->SetBool(VariantFlag, false);
  Content->Show(id, delayed);
}

Ref<SearchableEntryList> SearchableEntryList::Build(GameObject& parent, std::string_view name) {
  return Ui::Add<SearchableEntryList>(parent, name, [](SearchableEntryList& list) {
    GameObject& object = *list.GetGameObject();
    UiSurface::Window(object);
    object.AddComponent<ScrollToTop>();
    object.AddComponent<Mask>();
    list.Horizontal = false;
    list.CellPrefab = SearchableEntryCell::Prefab();
    list.Viewport = object.GetComponent<RectTransform>();
    list.Content = Ui::Child(object, "Content")->GetComponent<RectTransform>();
    list.Content->SetAnchorMin({0, 1});
    list.Content->SetPivot({0.5f, 1});
  });
}

void SearchableEntryList::ApplyFilter(std::string text) {
  filter = std::move(text);
  Filtered.clear();
  // Both sides are lowered with the same culture, so "AN" finds "Anna" and "Dan". An empty text is
  // found in every name and shows all entries.
  const std::string wanted = ToLower(filter, Culture::Current());
  for (const SearchableEntry& entry : Entries) {
    if (ToLower(entry.Name, Culture::Current()).find(wanted) != std::string::npos) Filtered.push_back(entry);
  }
  Clear();
}

void SearchableEntryList::RemoveEntry(EntityId id, bool animate) {
  const auto entry = std::ranges::find(Entries, id, &SearchableEntry::Id);
  if (entry == Entries.end()) return;
  // Erased here even if the filter hides the entry; otherwise the next `ApplyFilter` would bring
  // it back.
  Entries.erase(entry);
  const auto shown = std::ranges::find(Filtered, id, &SearchableEntry::Id);
  if (shown == Filtered.end()) return;
  // Taken before the erase, which invalidates the iterator. `ReleaseCell` gets the position that
  // the entry had.
  const int index = static_cast<int>(shown - Filtered.begin());
  Filtered.erase(shown);
  ReleaseCell(index, animate);
}

void SearchableEntryList::ShowCell(int index) {
  if (const Ref<RecyclingCell> cell = AcquireCell(index)) {
    // The delay depends on the unfiltered count: with 51 entries the cells wait even if two match,
    // with 50 they don't.
    Cast<SearchableEntryCell>(*cell).ShowEntryPopup(At(Filtered, index).Id, Entries.size() > ManyEntries);
  }
}

void SearchableEntryList::OnDisable() {
  RecyclingScrollList::OnDisable();
  // Emptied first, so that the empty filter leaves `Filtered` empty too. The owner must add the
  // entries again afterwards.
  Entries.clear();
  ApplyFilter("");
}

}  // namespace game
