#pragma once

#include "framework/engine/engine.h"

namespace game {

/// Calls `callback` with the operations of the current engine.
template <class Callback>
decltype(auto) WithCurrentEngine(Callback&& callback) {
  return callback(EntityRoot::Current().GetEngine().GetEngine());
}

/// Returns the engine's operations with another scheduler. The engine and the scheduler must outlive the result.
std::unique_ptr<IEngine> CreateFacade(Engine& engine, EventScheduler& scheduler);

/// Adds a factory that converts methods to handlers. The engine asks the existing factories first.
void AddHandlerFactory(Engine& engine, std::unique_ptr<IHandlerFactory> factory);

}  // namespace game
