#pragma once

#include "framework/framework.h"

namespace game {

class EntityBoundView;
class IEntity;

/// Binds all its views to one entity.
class ViewBinder : public Behaviour {
 public:
  std::vector<Ref<EntityBoundView>> Views;
  FIELDS(Behaviour, Views)

  void BindAll(IEntity& entity) const;
};

}  // namespace game
