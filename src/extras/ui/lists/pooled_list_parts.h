#pragma once

// Further parts of pooled lists: rows for free places, a colour for all rows, and objects that only lists with several
// members have.

#include "battle/hud/score/list_members.h"

namespace game {

struct ListPlaceMarker : PlainComponent, SharedMarker {};  // on a free place: adds a row without an entity
struct ListFilledEvent : EcsEvent {};                      // to a list that has got the rows of its free places

/// On any entity of a list's group: the colour of all rows.
struct ListColourComponent : PlainComponent, SharedMarker {
  Color Colour = Color::White;
  FIELDS(PlainComponent, Colour)
};

/// On a list: shows `Target` only while the list has several members.
class SeveralMembersToggle : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Target;
  FIELDS(Behaviour, Target)
};

}  // namespace game
