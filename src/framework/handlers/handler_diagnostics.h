#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// Explains why a handler was not called.
struct HandlerDiagnostics {
  /// Describes the parameter without a node, and the entity that almost matches it:
  /// "HornSystem.Sound is not called for HornEvent on truck (12): no VehicleNode; truck (12) lacks [HornComponent]".
  /// `previous` is the entity from which a joined parameter starts. It is null for other parameters.
  static std::string DescribeMissingNode(const Handler& handler, const HandlerArgument& argument,
                                         const IEntity* previous, std::span<IEntity* const> targets);
};

}  // namespace game
