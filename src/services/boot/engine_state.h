#pragma once

#include "framework/injected.h"

namespace game {

class IEngine;
class IEngineInternal;
class IEntity;

/// Tells scene objects whether the framework exists, and attaches their components to entities.
struct EngineState {
  static bool Exists() { return static_cast<bool>(Engine); }
  static bool IsRunning();

  /// Attaches the object's behaviours that are components to the entity.
  static void AttachComponents(const Ref<GameObject>& object, IEntity& entity);
  /// Includes active children only, unless the object itself is inactive: then all children.
  static void AttachComponentsInChildren(const Ref<GameObject>& object, IEntity& entity);

  static void WithEngine(const std::function<void(IEngine&)>& use);  // logs an error if there is no engine

  static inline Injected<IEngineInternal> Engine;
};

}  // namespace game
