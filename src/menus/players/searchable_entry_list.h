#pragma once

#include "framework/entity.h"
#include "ui/lists/recycling_list.h"

namespace game {

class ToastPanel;

struct SearchableEntry {
  EntityId Id = 0;
  std::string Name;
};

class SearchableEntryCell : public RecyclingCell {
 public:
  Ref<ToastPanel> Content;
  FIELDS(RecyclingCell, Content)

  static Ref<SearchableEntryCell> Prefab();
  static Controller UnfoldingClips();  // clips that unfold a cell when its content is ready

  EntityId Id() const;
  void ShowEntryPopup(EntityId id, bool delayed);
};

/// A list that shows the entries whose names contain a text. Its owner adds entries and then calls `ApplyFilter`.
class SearchableEntryList : public RecyclingScrollList {
 public:
  static constexpr std::size_t ManyEntries = 50;  // with more entries, each cell waits a moment before it opens

  FIELDS(RecyclingScrollList)

  std::vector<SearchableEntry> Entries, Filtered;

  static Ref<SearchableEntryList> Build(GameObject& parent, std::string_view name);

  const std::string& Filter() const { return filter; }
  void ApplyFilter(std::string text);
  void RemoveEntry(EntityId id, bool animate);

  int ItemCount() const override { return static_cast<int>(Filtered.size()); }
  void ShowCell(int index) override;
  void OnDisable() override;

 private:
  std::string filter;
};

}  // namespace game
