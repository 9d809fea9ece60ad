#pragma once

#include "framework/entity.h"

namespace game {

class EntityBehaviour;

struct EntityViewAdded {};  // sent to the behaviours on the spawner's object

/// Adds views of entities to two containers, the newest view first.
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
