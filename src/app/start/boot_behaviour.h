#pragma once

#include "services/boot/boot_loader.h"

namespace game {

/// Starts the game in its scene, and shuts it down at the end.
class BootBehaviour : public BootLoader {
 public:
  BootBehaviour();
  int Order() const override { return 100; }  // last, because it removes the services that other behaviours use

  void Start() override;
  void Update() override;
  void OnApplicationQuit() override { OnQuit(); }
  void OnDestroy() override { OnStop(); }

  void OnQuit();
  void OnStop();
  StepList CreateSteps() const;
  StepList CreateModules();  // the network module, then the enabled steps on this object

  FIELDS(BootLoader)
  const std::array<StepMaker, 11> StepTypes;
};

}  // namespace game
