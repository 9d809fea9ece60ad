#pragma once

#include "framework/event.h"
#include "menus/lists/selectable_name_list.h"
#include "platform/ui/input_field.h"
#include "ui/dropdowns/option_list.h"
#include "ui/text/localized_arg_label.h"

namespace game {

// The choice of the region in which the player pays.

/// On the user: the names of the regions by their codes.
struct RegionNamesComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view UnknownKey = "unknown";  // cannot be chosen
  OrderedMap<std::string, std::string> Names;
  FIELDS(PlainComponent, Names)
};

struct StoreOptionChosenEvent : EcsEvent {
  StoreOptionChosenEvent(std::string value, std::string key) : Value(std::move(value)), Key(std::move(key)) {}
  std::string Value, Key;
};

/// The content of a row that stands for a pair of a key and a value.
class KeyValueOptionButton : public Behaviour, public IListRowContent {
 public:
  using Pair = std::pair<std::string, std::string>;
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
  Pair Option;

  void SetData(const Boxed& pair) override;  // InvalidCastError
  void OnSelected() override { Click(); }
  void Click() const;
};

/// Narrows a list of such pairs to those whose value begins with what is typed.
class OptionSearchBox : public Behaviour {
 public:
  Ref<FilteredOptionListModel> Options;
  Ref<InputField> SearchInput;
  FIELDS(Behaviour, Options, SearchInput)

  void OnSearchChanged() const;
  bool Excludes(const KeyValueOptionButton::Pair& pair) const;
  void OnEnable() override { SearchInput->OnValueChanged.AddListener(this, &OptionSearchBox::OnSearchChanged); }
  void OnDisable() override { SearchInput->OnValueChanged.RemoveListener(this, &OptionSearchBox::OnSearchChanged); }
};

/// A button with the chosen region, and the list that it opens. It stands beside its `EntityBehaviour`.
struct RegionChoiceView : Behaviour, IComponent {
  Ref<LocalizedArgLabel> Label;
  Ref<SelectableNameList> List;
  FIELDS(Behaviour, Label, List)

  static Ref<RegionChoiceView> Build(GameObject& parent);
};

/// Only names that region. It has an entity of its own.
struct RegionNameLabel : Behaviour, IComponent {
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  static Ref<RegionNameLabel> Build(GameObject& parent);
};

// What its buttons send.
struct StoreOptionFillNameListEvent : EcsEvent {};
struct StoreOptionChooseOptionEvent : EcsEvent {};

}  // namespace game
