#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// Explains why a handler's parameter found no node, by the entity that came closest.
struct HandlerDiagnostics {
  /// `previous`: the entity that a joined parameter starts from; none for others.
  static std::string DescribeMissingNode(const Handler& handler, const HandlerArgument& argument,
                                         const IEntity* previous);
};

}  // namespace game
