#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// Explains why a parameter of a handler found no node, and names the entity that almost matched.
struct HandlerDiagnostics {
  /// `previous` is the entity from which a joined parameter starts. It is null for other parameters.
  static std::string DescribeMissingNode(const Handler& handler, const HandlerArgument& argument,
                                         const IEntity* previous);
};

}  // namespace game
