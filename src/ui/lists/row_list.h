#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace game {

/// Rows that are kept for the next filling.
class RowList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<Component>> Rows;
  FIELDS(Behaviour, Rows)

  void HideAll();
};

}  // namespace game
