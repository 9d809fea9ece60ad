#pragma once

#include "framework/engine/engine.h"

namespace game {

/// Calls with the operations of the engine that runs now.
template <class Callback>
decltype(auto) WithCurrentEngine(Callback&& callback) {
  return callback(EntityRoot::Current().GetEngine().GetEngine());
}

/// The operations of the engine with another scheduler. Both must outlive them.
std::unique_ptr<IEngine> CreateFacade(Engine& engine, EventScheduler& scheduler);

/// Adds to those who turn methods into handlers: it is asked after those that are there.
void AddHandlerFactory(Engine& engine, std::unique_ptr<IHandlerFactory> factory);

}  // namespace game
