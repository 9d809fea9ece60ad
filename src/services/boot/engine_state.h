#pragma once

#include "framework/injected.h"

namespace game {

class IEngine;
class IEngineInternal;
class IEntity;

/// Whether the framework is there, for code on scene objects.
struct EngineState {
  static bool Exists() { return static_cast<bool>(Engine); }
  static bool IsRunning();

  /// The object's behaviours that are components join the entity.
  static void AttachComponents(const Ref<GameObject>& object, IEntity& entity);
  /// Of active ones; of all while the object itself is inactive.
  static void AttachComponentsInChildren(const Ref<GameObject>& object, IEntity& entity);

  static void WithEngine(const std::function<void(IEngine&)>& use);  // without an engine it logs an error

  static inline Injected<IEngineInternal> Engine;
};

}  // namespace game
