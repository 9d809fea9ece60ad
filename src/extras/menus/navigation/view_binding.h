#pragma once

#include "framework/component.h"
#include "framework/framework.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EntityBehaviour;
class EntityBoundBehaviour;

/// Links all views below its object to this view, once its entity has a ScreenGroupComponent.
class BoundViewComponent : public Behaviour, public IComponent {};
class IndependentViewTag : public Behaviour {};  // the view joins the group instead of being linked

class ParentViewLink : public Behaviour, public IComponent {
 public:
  Ref<EntityBehaviour> Parent;
  FIELDS(Behaviour, Parent)
};

/// Binds a behaviour to its entity, and disables the behaviour when the entity loses this component.
class BoundViewLink : public Behaviour, public IComponent {
 public:
  Ref<EntityBoundBehaviour> View;
  FIELDS(Behaviour, View)
};

/// On the entity of a page: `Prepared` is added to every view in the group of the page.
struct PreparedComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IComponent> Prepared;
  FIELDS(PlainComponent, Prepared)
};

}  // namespace game
