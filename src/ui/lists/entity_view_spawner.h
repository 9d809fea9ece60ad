#pragma once

#include "framework/entity.h"

namespace game {

class EntityBehaviour;

struct EntityViewAdded {};  // message to the spawner's own object

/// Puts views of entities into one of two containers, newest first.
class EntityViewSpawner : public Behaviour {
 public:
  Ref<Transform> FirstParent, SecondParent;
  Ref<EntityBehaviour> View;  // prefab
  FIELDS(Behaviour, FirstParent, SecondParent, View)

  void AddToFirst(IEntity& entity) { AddTo(FirstParent, entity); }
  void AddToSecond(IEntity& entity) { AddTo(SecondParent, entity); }
  void AddTo(const Ref<Transform>& parent, IEntity& entity);
};

}  // namespace game
