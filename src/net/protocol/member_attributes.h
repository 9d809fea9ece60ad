#pragma once

#include "platform/core/class_info.h"

namespace game {

/// How one field travels. Those without an order follow the others, by their names.
struct MemberAttributes {
  std::int32_t Order = INT32_MAX;
  std::int32_t MinVersion = 0;  // it does not travel while `IProtocol::ProtocolVersion` is below

  static MemberAttributes Of(const platform::ClassInfo& type, std::string_view field);  // of its bases, too
};

struct ProtocolOrderAttribute {
  template <class T, class F>
  ProtocolOrderAttribute(F T::*, std::string_view field, std::int32_t order) {
    Set(platform::ClassOf<T>(), field, order);
  }
  static void Set(const platform::ClassInfo& type, std::string_view field, std::int32_t order);
};

struct ProtocolMinVersionAttribute {
  template <class T, class F>
  ProtocolMinVersionAttribute(F T::*, std::string_view field, std::int32_t version) {
    Set(platform::ClassOf<T>(), field, version);
  }
  static void Set(const platform::ClassInfo& type, std::string_view field, std::int32_t version);
};

/// Stand in the .cpp of the class: `PROTOCOL_ORDER(SendEventCommand, Event, 1);`
#define PROTOCOL_ORDER(Class, Field, Value) \
  static const ::game::ProtocolOrderAttribute Class##Field##Order(&Class::Field, #Field, Value)
#define PROTOCOL_MIN_VERSION(Class, Field, Value) \
  static const ::game::ProtocolMinVersionAttribute Class##Field##MinVersion(&Class::Field, #Field, Value)

}  // namespace game
