#pragma once

#include "framework/injected.h"
#include "framework/scene/entity_behaviour.h"

namespace game {

class IEngineInternal;

/// Makes the entities of its list in one go. Behaviours that are enabled before the engine runs join the list.
class SceneEntityStarter : public Behaviour, public IEntityStarter {
 public:
  std::vector<Ref<EntityBehaviour>> Behaviours;
  FIELDS(Behaviour, Behaviours)

  void Add(const Ref<EntityBehaviour>& behaviour) override { Behaviours.push_back(behaviour); }
  void Start() override { StartEntities(); }
  void StartEntities();  // InvalidOperationError while the engine does not run

  static inline Injected<IEngineInternal> Engine;
};

}  // namespace game
