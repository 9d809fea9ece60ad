#pragma once

#include <algorithm>

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"

namespace platform {
class InputField;
class ScrollRect;
class Text;
}  // namespace platform

namespace game {

struct NameEntry {
  std::string Key, Label;
};

/// A row of the list. Needs a toggle on the same object.
class NameRow : public Behaviour {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
  EngineEvent<const NameEntry&> OnSelected;
  NameEntry Entry;

  void Awake() override;

 private:
  void Report(bool isOn);
};

/// A popup in which the player searches a long list of names and selects one.
class SelectableNameList : public PopupBase, public IComponent {
 public:
  Ref<ScrollRect> Scroll;
  Ref<NameRow> RowPrefab;
  Ref<InputField> SearchField;
  FIELDS(PopupBase, Scroll, RowPrefab, SearchField)
  NameEntry Selected;
  std::string FilterText;

  void Fill(const std::vector<NameEntry>& entries);
  void AddRow(const NameEntry& entry);
  void Filter(std::string_view text);
  void SelectAndScrollTo(std::string_view key);  // does nothing if `key` is unknown
  void ClearRows();

  void Open() override;
  void OnDisable() override;

 private:
  void OnEntrySelected(const NameEntry& entry);
  void OnSearchChanged(const std::string& text) { Filter(text); }
  Routine ScrollRoutine(Vector2 target);
};

/// Builds the popup on `popup`, an object of a canvas. The popup is inactive at first.
Ref<SelectableNameList> BuildSelectableNameList(GameObject& popup);

struct EntryIdList : PlainComponent, SharedMarker {
  std::vector<EntityId> Ids;
  FIELDS(PlainComponent, Ids)

  void Add(EntityId id) { Ids.push_back(id); }
  bool Contains(EntityId id) const { return std::ranges::find(Ids, id) != Ids.end(); }
};

}  // namespace game
