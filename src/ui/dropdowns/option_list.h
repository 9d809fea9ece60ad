#pragma once

#include "platform/core/engine_event.h"
#include "ui/lists/list_row.h"

namespace game {

/// Gives views read access to a list of options.
struct IOptionList {
  virtual const std::vector<Boxed>& Options() const = 0;
  virtual const Boxed& Selected() const = 0;
  virtual EngineEvent<IOptionList&>& ChangedEvent() = 0;

  int IndexOf(const Boxed& option) const;  // index of the identical option, or else of the first equal option, or -1
  /// Whether the option is selected. Texts are compared by identity, because two options can have equal texts.
  bool IsSelected(const Boxed& option) const;

 protected:
  ~IOptionList() = default;
};

/// Holds options of any type. At most one option is selected.
class OptionListModel : public Behaviour, public IOptionList, public Receives<RowSelected> {
 public:
  bool ClearOnRelease = true;
  FIELDS(Behaviour, ClearOnRelease)
  EngineEvent<IOptionList&> Changed;

  const std::vector<Boxed>& Options() const override { return options; }
  const Boxed& Selected() const override { return selected; }  // may be missing in `Options`
  EngineEvent<IOptionList&>& ChangedEvent() override { return Changed; }

  virtual void Add(const Boxed& option);
  virtual void Remove(const Boxed& option);
  void Clear();
  template <class Items>
  void AddRange(const Items& items) {
    for (const auto& item : items) Append(item);
    RaiseChanged();
  }
  template <class Items>
  void AddRangeAndSelect(const Items& items, const Boxed& selection) {
    for (const auto& item : items) Append(item);
    selected = Listed(selection);
    RaiseChanged();
  }

  /// Replaces all options with one event, so that a view keeps its place while the selected option stays.
  template <class Items>
  void ReplaceAll(const Items& items, const Boxed& selection) {
    RemoveAll();
    AddRangeAndSelect(items, selection);
  }

  void SetSelected(const Boxed& option);
  void SelectNext() { SelectNeighbour(+1); }
  void SelectPrevious() { SelectNeighbour(-1); }
  /// Raises no event: the list already shows the selection.
  void OnRowSelected(const Ref<VirtualListRow>& row) { selected = row->Data; }

  void RaiseChanged() { Changed.Invoke(*this); }
  void AutoClear();

  void On(const RowSelected& message) override { OnRowSelected(message.Row); }
  void OnDestroy() override { AutoClear(); }

 protected:
  virtual void Append(const Boxed& option) { options.push_back(option); }
  virtual void RemoveAll() { options.clear(); }
  int PlaceOf(const Boxed& option) const;  // index among all options, or -1

  std::vector<Boxed> options;

 private:
  Boxed Listed(const Boxed& option) const;  // the equal option of this list, or `option` itself
  void SelectNeighbour(int direction);

  Boxed selected;
};

/// Holds options with captions. Throws IndexError when asked about an option that is not in the list.
class LabeledOptionListModel : public OptionListModel {
 public:
  FIELDS(OptionListModel)

  void AddWithLabel(const Boxed& option, std::string caption);
  void Remove(const Boxed& option) override;

  const std::string& LabelOf(const Boxed& option) const { return At(labels, PlaceOf(option)); }
  bool HasLabel(const Boxed& option) const { return !LabelOf(option).empty(); }
  int LabeledCount() const;

 protected:
  void Append(const Boxed& option) override;
  void RemoveAll() override;

 private:
  std::vector<std::string> labels;
};

/// Shows only the options that passed the last filter.
class FilteredOptionListModel : public OptionListModel {
 public:
  FIELDS(OptionListModel)

  const std::vector<Boxed>& Options() const override { return filtered ? *filtered : options; }
  void ApplyExclusion(const std::function<bool(const Boxed&)>& isHidden);

 protected:
  void RemoveAll() override;

 private:
  std::optional<std::vector<Boxed>> filtered;
};

/// Represents an option that can be found by its name.
struct NamedOption {
  Boxed Value;
  std::string Name;
  bool operator==(const NamedOption&) const = default;
  std::string ToText() const { return Name; }
};

/// Holds a row of slots. An empty option is a free slot.
class SlotListModel : public OptionListModel {
 public:
  FIELDS(OptionListModel)
  int SlotCount = 0;  // last value of SetSlotCount

  void SetSlotCount(int count);  // adds this number of slots
  void PutInFirstFree(const Boxed& item);
  void RemoveKeepSlot(const Boxed& item);
  void ReplaceSlot(const Boxed& old, const Boxed& item);

  int FirstFreeIndex() const { return PlaceOf({}); }
  int FilledCount() const;
  Boxed FindByName(std::string_view name) const;
};

}  // namespace game
