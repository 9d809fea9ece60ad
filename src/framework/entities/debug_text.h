#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// Describes entities, components and handlers in logs and exceptions.
class DebugText {
 public:
  static std::string FormatList(std::span<const ClassInfo* const> types);  // "[A,B]"
  static std::string FormatTypesOf(std::span<const Described* const> objects);
  static std::string FormatHandlerList(std::span<Handler* const> handlers);

  template <class List>
  static std::string FormatObjects(const List& objects) {
    return JoinEnumerable(objects, ",");
  }
  template <class List>
  static std::string JoinEnumerable(const List& elements, std::string_view separator = ", ") {
    std::vector<std::string> texts;
    for (auto& element : elements) texts.push_back(ToText(element));  // an empty text for a null pointer
    return Brackets(texts, separator);
  }
  template <class List>
  static std::string DescribeEnumerable(const List& elements, std::string_view separator = ", ") {
    return std::string(ClassOf<List>().Name) + JoinEnumerable(elements, separator);
  }

  static std::string DescribeEntity(const IEntity& entity);                // name and id
  static std::string DescribeEntityWithComponents(const IEntity& entity);  // also the component classes
  static std::string DescribeObject(const Described& object,
                                    std::string_view separator = ", ");  // "HornComponent(Pitch=2, Volume=0.5)"
  static std::string DescribeHandler(const Handler& handler);
  static std::string MethodSignature(const HandlerMethod& method);  // "HornSystem.Sound(HornEvent, All<HearingNode>)"

 private:
  static std::string Brackets(std::span<const std::string> texts, std::string_view separator);
};

/// Describes all entities. A developer key prints this text.
struct EntityDump {
  static std::string Describe(bool verbose);  // one line for each entity and component; with fields if `verbose`
};

}  // namespace game
