#pragma once

#include "framework/component.h"
#include "framework/entity.h"

namespace game {

/// The list of the user's friends and requests.
class TimedEntryPanel : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  virtual void RemoveEntry(EntityId id, bool animate) {}
};

}  // namespace game
