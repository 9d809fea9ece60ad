#pragma once

// Components and events of dropdowns whose options are entities.

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"

namespace game {

// On an option.
struct OptionValue : PlainComponent {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct OptionLabel : PlainComponent {
  std::string Caption;
  FIELDS(PlainComponent, Caption)
};

// On a dropdown, which needs a DropdownOptionList and a DropdownSelection to show its options.
struct DropdownOptionList : PlainComponent {
  std::vector<std::shared_ptr<IEntity>> Entities;
};
struct DropdownSelection : PlainComponent {
  std::int32_t Index = 0;
  FIELDS(PlainComponent, Index)
};

/// To a dropdown, from code or by a click. An index without an option is ignored.
struct SelectOptionEvent : EcsEvent {
  explicit SelectOptionEvent(std::int32_t index = 0) : Index(index) {}
  std::int32_t Index;
  FIELDS(EcsEvent, Index)
};

/// To the dropdown, and to the option that the dropdown shows now.
struct OptionChosenEvent : EcsEvent {
  std::int32_t Index = 0;
  FIELDS(EcsEvent, Index)
  std::shared_ptr<IEntity> Option;
};

}  // namespace game
