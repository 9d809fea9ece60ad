#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace game {

/// Holds the rows of a list. Hidden rows are reused when the list is filled again.
class RowList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<Component>> Rows;
  FIELDS(Behaviour, Rows)

  void HideAll();
};

}  // namespace game
