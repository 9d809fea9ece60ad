#pragma once

#include "services/boot/boot_loader.h"

namespace game {

/// Starts the game in its scene, and ends it.
class BootBehaviour : public BootLoader {
 public:
  BootBehaviour();
  int Order() const override { return 100; }  // at the end of the game it takes the services away from all others

  void Start() override;
  void Update() override;
  void OnApplicationQuit() override { OnQuit(); }
  void OnDestroy() override { OnStop(); }

  void OnQuit();
  void OnStop();
  StepList CreateSteps() const;
  StepList CreateModules();  // the network first, then the enabled steps of the object

  FIELDS(BootLoader)
  const std::array<StepMaker, 11> StepTypes;
};

}  // namespace game
