/*
 * Implements option lists that views read through IOptionList and that raise one Changed event per
 * public change. Adding goes through Append and emptying through RemoveAll; subclasses override
 * these two to keep their extra data in step, and neither raises an event itself. Selection is
 * stored apart from the options, so removing an option does not deselect it.
 */
#include "ui/dropdowns/option_list.h"

#include <algorithm>

namespace game {
namespace {

/// Returns the index of the identical object, or else of the first equal option. Returns -1 if there is neither.
int Find(const std::vector<Boxed>& options, const Boxed& option) {
  // Identity goes first so that the second of two equal texts gets its own index, 1 and not 0.
  auto found = std::ranges::find_if(options, [&](const Boxed& each) { return each.Same(option); });
  if (found == options.end()) found = std::ranges::find(options, option);
  return found == options.end() ? -1 : static_cast<int>(found - options.begin());
}

}  // namespace

// Searches what views see, while PlaceOf searches all options. If a filter hides the first of two
// options, the second has index 0 here and place 1 there.
int IOptionList::IndexOf(const Boxed& option) const { return Find(Options(), option); }

bool IOptionList::IsSelected(const Boxed& option) const {
  return option.Is<std::string>() ? option.Same(Selected()) : option == Selected();
}

int OptionListModel::PlaceOf(const Boxed& option) const { return Find(options, option); }

// Swaps an equal value for the list's own object. IsSelected compares texts by identity and would
// not recognise a fresh copy.
Boxed OptionListModel::Listed(const Boxed& option) const {
  int place = PlaceOf(option);
  return place < 0 ? option : options[place];
}

void OptionListModel::Add(const Boxed& option) {
  Append(option);
  RaiseChanged();
}

void OptionListModel::Remove(const Boxed& option) {
  if (int place = PlaceOf(option); place >= 0) options.erase(options.begin() + place);
  RaiseChanged();
}

void OptionListModel::Clear() {
  // RemoveAll leaves the selection alone, so it is reset here.
  selected = {};
  RemoveAll();
  RaiseChanged();
}

void OptionListModel::SetSelected(const Boxed& option) {
  if (IsSelected(option)) return;
  selected = Listed(option);
  RaiseChanged();
}

void OptionListModel::SelectNeighbour(int direction) {
  if (options.empty()) return;
  int place = selected ? PlaceOf(selected) : -1;
  // Stops at the ends: from place 2 of 3, +1 gives 3, which is clamped to 2. If the selected
  // option is missing or unset, either direction picks the first.
  SetSelected(options[place < 0 ? 0 : Mathf::Clamp(place + direction, 0, static_cast<int>(options.size()) - 1)]);
}

void OptionListModel::AutoClear() {
  if (ClearOnRelease) Clear();
}

// Adds an empty caption for each option, so that labels and options share their indices even after
// AddRange.
void LabeledOptionListModel::Append(const Boxed& option) {
  labels.emplace_back();
  options.push_back(option);
}

void LabeledOptionListModel::AddWithLabel(const Boxed& option, std::string caption) {
  Append(option);
  labels.back() = std::move(caption);
  RaiseChanged();
}

void LabeledOptionListModel::Remove(const Boxed& option) {
  int place = PlaceOf(option);
  if (place < 0) ThrowIndexError(place, labels.size());
  // The caption goes first, because the base class raises the event and listeners must find both
  // lists in step.
  labels.erase(labels.begin() + place);
  OptionListModel::Remove(option);
}

void LabeledOptionListModel::RemoveAll() {
  labels.clear();
  OptionListModel::RemoveAll();
}

int LabeledOptionListModel::LabeledCount() const {
  return static_cast<int>(std::ranges::count_if(labels, [](const std::string& label) { return !label.empty(); }));
}

void FilteredOptionListModel::ApplyExclusion(const std::function<bool(const Boxed&)>& isHidden) {
  // Each call starts from all options, so exclusions do not add up. Options added later stay out
  // until the next call.
  filtered.emplace();
  for (const Boxed& option : options) {
    if (!isHidden(option)) filtered->push_back(option);
  }
  RaiseChanged();
}

void FilteredOptionListModel::RemoveAll() {
  filtered.reset();
  OptionListModel::RemoveAll();
}

void SlotListModel::SetSlotCount(int count) {
  SlotCount = count;
  options.resize(options.size() + std::max(count, 0));
  RaiseChanged();
}

void SlotListModel::PutInFirstFree(const Boxed& item) { FirstFreeIndex() < 0 ? Add(item) : ReplaceSlot({}, item); }

// Later items move up and the free slot lands at the end: removing a from a, b, c leaves b, c,
// free. ReplaceSlot keeps positions instead.
void SlotListModel::RemoveKeepSlot(const Boxed& item) {
  if (int place = PlaceOf(item); place >= 0) options.erase(options.begin() + place);
  Add({});
}

void SlotListModel::ReplaceSlot(const Boxed& old, const Boxed& item) {
  int place = PlaceOf(old);
  if (place < 0) return;
  options[place] = item;
  RaiseChanged();
}

int SlotListModel::FilledCount() const {
  return static_cast<int>(options.size() - std::ranges::count(options, Boxed()));
}

Boxed SlotListModel::FindByName(std::string_view name) const {
  for (const Boxed& option : options) {
    if (option.Is<NamedOption>() && option.As<NamedOption>().Name == name) return option;
  }
  return {};
}

}  // namespace game
