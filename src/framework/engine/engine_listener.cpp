#include "framework/engine/engine_listener.h"

#include "framework/engine/engine.h"

namespace game {

EngineListener::EngineListener() { Injected<IEngineService>()->AddListener(*this); }

EngineListener::~EngineListener() {
  if (Injected<IEngineService> engine; engine) engine->RemoveObserver(*this);
}

void EngineListener::ForEachClear() {
  for (auto& pool : pools) pool->Clear();
}

}  // namespace game
