#pragma once

#include "framework/component.h"
#include "framework/framework.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EntityBehaviour;
class EntityBoundBehaviour;

/// The views below its object are bound to it, once its entity has a ScreenGroupComponent.
class BoundViewComponent : public Behaviour, public IComponent {};
class IndependentViewTag : public Behaviour {};  // the view joins that group, in place of a link

class ParentViewLink : public Behaviour, public IComponent {
 public:
  Ref<EntityBehaviour> Parent;
  FIELDS(Behaviour, Parent)
};

/// Gives a behaviour its entity, and switches it off when that goes.
class BoundViewLink : public Behaviour, public IComponent {
 public:
  Ref<EntityBoundBehaviour> View;
  FIELDS(Behaviour, View)
};

/// On the entity of a page: every view of its group gets this component.
struct PreparedComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IComponent> Prepared;
  FIELDS(PlainComponent, Prepared)
};

}  // namespace game
