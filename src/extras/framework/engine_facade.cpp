/*
 * Builds a second engine interface that shares the engine's templates but is bound to the given
 * scheduler, and hands ownership of handler factories to the engine's collector.
 */
#include "extras/framework/engine_facade.h"

#include "framework/engine/engine_parts.h"

namespace game {

std::unique_ptr<IEngine> CreateFacade(Engine& engine, EventScheduler& scheduler) {
  auto facade = std::make_unique<EcsSystem>();
  facade->BindToEngine(engine.GetParts().Templates.get(), scheduler);
  return facade;
}

void AddHandlerFactory(Engine& engine, std::unique_ptr<IHandlerFactory> factory) {
  engine.HandlerCollector().AddBuiltIn(std::move(factory));
}

}  // namespace game
