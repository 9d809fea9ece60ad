#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// Texts of entities, components and handlers for logs and errors.
class DebugText {
 public:
  static std::string FormatList(std::span<const ClassInfo* const> types);  // "[A,B]"
  static std::string FormatTypesOf(std::span<const Described* const> objects);
  static std::string FormatHandlerList(std::span<Handler* const> handlers);
  static std::string JoinEnumerable(std::span<const std::string> texts, std::string_view separator = ", ");

  static std::string DescribeEntity(const IEntity& entity);  // name and id
  static std::string DescribeEntityWithComponents(const IEntity& entity);
  static std::string DescribeObject(Described& object,
                                    std::string_view separator = ", ");  // class, and the fields it lists
  static std::string DescribeHandler(const Handler& handler);
  static std::string MethodSignature(const HandlerMethod& method);
};

/// The whole entity population, for a developer key.
struct EntityDump {
  static std::string Describe(bool verbose);
};

}  // namespace game
