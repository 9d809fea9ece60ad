#pragma once

#include "platform/core/engine_event.h"
#include "ui/lists/list_row.h"

namespace game {

/// What a view reads of a list to choose from.
struct IOptionList {
  virtual const std::vector<Boxed>& Options() const = 0;
  virtual const Boxed& Selected() const = 0;
  virtual EngineEvent<IOptionList&>& ChangedEvent() = 0;

  int IndexOf(const Boxed& option) const;  // the first equal one of `Options`, or -1
  /// Two texts are two options, also when they read the same; anything else is what it refers to.
  bool IsSelected(const Boxed& option) const;

 protected:
  ~IOptionList() = default;
};

/// Options of any kind, at most one of them selected.
class OptionListModel : public Behaviour, public IOptionList, public Receives<RowSelected> {
 public:
  bool ClearOnRelease = true;
  FIELDS(Behaviour, ClearOnRelease)
  EngineEvent<IOptionList&> Changed;

  const std::vector<Boxed>& Options() const override { return options; }
  const Boxed& Selected() const override { return selected; }  // need not be one of the options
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
  void OnRowSelected(const Ref<VirtualListRow>& row) { selected = row->Data; }  // the list shows it already

  void RaiseChanged() { Changed.Invoke(*this); }
  void AutoClear();

  void On(const RowSelected& message) override { OnRowSelected(message.Row); }
  void OnDestroy() override { AutoClear(); }

 protected:
  virtual void Append(const Boxed& option) { options.push_back(option); }
  virtual void RemoveAll() { options.clear(); }
  int PlaceOf(const Boxed& option) const;  // among all options, or -1

  std::vector<Boxed> options;

 private:
  Boxed Listed(const Boxed& option) const;  // the list's own box for a value that was boxed anew
  void SelectNeighbour(int direction);

  Boxed selected;
};

/// Options with a caption each. Asking about one that is not listed is an IndexError.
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

/// Shows the options that passed its last filter.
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

/// An option that is found by its name.
struct NamedOption {
  Boxed Value;
  std::string Name;
  bool operator==(const NamedOption&) const = default;
  std::string ToText() const { return Name; }
};

/// A row of slots; an empty option is a free one.
class SlotListModel : public OptionListModel {
 public:
  FIELDS(OptionListModel)
  int SlotCount = 0;  // as it was asked for last

  void SetSlotCount(int count);  // adds as many
  void PutInFirstFree(const Boxed& item);
  void RemoveKeepSlot(const Boxed& item);
  void ReplaceSlot(const Boxed& old, const Boxed& item);

  int FirstFreeIndex() const { return PlaceOf({}); }
  int FilledCount() const;
  Boxed FindByName(std::string_view name) const;
};

}  // namespace game
