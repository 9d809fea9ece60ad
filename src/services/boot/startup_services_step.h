#pragma once

#include "framework/injected.h"
#include "services/boot/simple_load_step.h"

namespace game {

class IEngineService;
class IYamlService;

/// The last step before the modules: the clock, the vector converter, and who is logged in.
class StartupServicesStep : public SimpleLoadStep<CompletesAtOnce> {
 public:
  static inline Injected<IEngineService> EngineService;
  static inline Injected<IYamlService> YamlService;

 private:
  void Run() override;
  void RegisterServices();
  void RegisterSystems();
};

}  // namespace game
