#pragma once

#include "framework/engine/engine.h"

namespace game {

/// Builds the framework and registers its parts as services: IEngineService, IEngineInternal, INodeRegistry,
/// IGroupRegistry, ITemplateRegistry, ConfiguredEntityLoader. Start-up calls it once; then systems are installed, and
/// then `Injected<IEngineInternal>()->Start()`.
struct FrameworkComposition {
  static void Compose();
};

}  // namespace game
