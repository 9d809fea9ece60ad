#pragma once

#include "framework/injected.h"
#include "framework/scene/entity_behaviour.h"

namespace game {

class IEngineInternal;

/// Creates the entities of all behaviours in its list. Behaviours that are enabled before the engine runs are added to
/// the list.
class SceneEntityStarter : public Behaviour, public IEntityStarter {
 public:
  std::vector<Ref<EntityBehaviour>> Behaviours;
  FIELDS(Behaviour, Behaviours)

  void Add(const Ref<EntityBehaviour>& behaviour) override { Behaviours.push_back(behaviour); }
  void Start() override { StartEntities(); }
  void StartEntities();  // throws InvalidOperationError if the engine does not run

  static inline Injected<IEngineInternal> Engine;
};

}  // namespace game
