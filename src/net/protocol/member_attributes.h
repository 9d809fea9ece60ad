#pragma once

#include "platform/core/class_info.h"

namespace game {

/// How a field is sent. Fields without an `Order` follow the others, sorted by name.
struct MemberAttributes {
  std::int32_t Order = INT32_MAX;
  std::int32_t MinVersion = 0;  // smallest `IProtocol::ProtocolVersion` that sends the field

  static MemberAttributes Of(const platform::ClassInfo& type, std::string_view field);  // includes base classes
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

/// Use these macros in the .cpp of the class: `PROTOCOL_ORDER(SendEventCommand, Event, 1);`
#define PROTOCOL_ORDER(Class, Field, Value) \
  static const ::game::ProtocolOrderAttribute Class##Field##Order(&Class::Field, #Field, Value)
#define PROTOCOL_MIN_VERSION(Class, Field, Value) \
  static const ::game::ProtocolMinVersionAttribute Class##Field##MinVersion(&Class::Field, #Field, Value)

}  // namespace game
