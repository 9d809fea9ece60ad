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
  static constexpr std::string_view UnknownKey = "unknown";  // key of a region that the list leaves out
  OrderedMap<std::string, std::string> Names;
  FIELDS(PlainComponent, Names)
};

struct StoreOptionChosenEvent : EcsEvent {
  StoreOptionChosenEvent(std::string value, std::string key) : Value(std::move(value)), Key(std::move(key)) {}
  std::string Value, Key;
};

/// Shows a pair of a key and a value as a row of a list.
class KeyValueOptionButton : public Behaviour, public IListRowContent {
 public:
  using Pair = std::pair<std::string, std::string>;
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
  Pair Option;

  void SetData(const Boxed& pair) override;  // throws InvalidCastError for other data
  void OnSelected() override { Click(); }
  void Click() const;
};

/// Filters a list of key-value pairs. The value of a visible pair starts with the typed text.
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

/// Shows a button with the chosen region, and the list that the button opens. The object also needs an EntityBehaviour.
struct RegionChoiceView : Behaviour, IComponent {
  Ref<LocalizedArgLabel> Label;
  Ref<SelectableNameList> List;
  FIELDS(Behaviour, Label, List)

  static Ref<RegionChoiceView> Build(GameObject& parent);
};

/// Shows the name of the chosen region. The label has its own entity.
struct RegionNameLabel : Behaviour, IComponent {
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  static Ref<RegionNameLabel> Build(GameObject& parent);
};

// Events from the buttons of a RegionChoiceView.
struct StoreOptionFillNameListEvent : EcsEvent {};
struct StoreOptionChooseOptionEvent : EcsEvent {};

}  // namespace game
