#pragma once

#include "framework/component.h"
#include "framework/framework.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EntityBehaviour;
class EntityBoundBehaviour;

/// Links the views on child objects to this view, as soon as the entity of this view has a ScreenGroupComponent.
class BoundViewComponent : public Behaviour, public IComponent {};
class IndependentViewTag : public Behaviour {};  // the view joins the parent's group instead of being linked

class ParentViewLink : public Behaviour, public IComponent {
 public:
  Ref<EntityBehaviour> Parent;
  FIELDS(Behaviour, Parent)
};

/// Binds `View` to the entity of this component, and disables `View` when the entity loses this component.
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
