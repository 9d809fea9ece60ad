#pragma once

#include "menus/rewards/reward_track.h"

namespace game {

/// Makes `Panel`, which can be anywhere in the menu, a component of the entity of this object.
class CountdownListHolder : public Behaviour, public IComponent {
 public:
  Ref<CountdownListView> Panel;
  FIELDS(Behaviour, Panel)
};

}  // namespace game
