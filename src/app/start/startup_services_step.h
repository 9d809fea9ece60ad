#pragma once

#include "framework/injected.h"
#include "services/boot/simple_load_step.h"

namespace game {

class IEngineService;
class IProtocol;
class IYamlService;

/// The last step before the modules: the clock, vectors in messages and documents, and who is logged in.
class StartupServicesStep : public SimpleLoadStep<CompletesAtOnce> {
 public:
  static inline Injected<IProtocol> Protocol;
  static inline Injected<IEngineService> EngineService;
  static inline Injected<IYamlService> YamlService;

 private:
  void Run() override;
  void RegisterServices();
  void RegisterSystems();
};

}  // namespace game
