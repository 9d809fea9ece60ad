#pragma once

#include "framework/injected.h"
#include "services/boot/simple_load_step.h"

namespace game {

class IEngineService;
class IProtocol;
class IYamlService;

/// Registers the clock, the codecs for vectors, and the systems that the other modules need. This is the last step
/// before the modules.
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
