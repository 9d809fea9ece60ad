#pragma once

#include "framework/framework.h"

namespace game {

/// On the prefab of a PrefabLauncher: stores the arguments that the launcher was created with.
class ArgumentReceiver : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::vector<Boxed> Arguments;
  EngineEvent<const std::vector<Boxed>&> Launched;
};

/// Raises `Launched` of the ArgumentReceiver when the object is shown for the first time.
class ArgumentBuilder : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Start() override;
};

/// Creates a copy of the registered prefab, which keeps its arguments until it is shown.
class PrefabLauncher {
 public:
  static PerRun<Ref<GameObject>> Prefab;

  explicit PrefabLauncher(std::vector<Boxed> arguments) : instance(Create(std::move(arguments))) {}
  Ref<GameObject> Show() const;
  static Ref<GameObject> Create(std::vector<Boxed> arguments);
  static void Attach(ArgumentReceiver& receiver, std::vector<Boxed> arguments);

 private:
  Ref<GameObject> instance;
};

}  // namespace game
