#pragma once

#include <string>
#include <string_view>

#include "platform/core/fields.h"

namespace platform {

namespace json {
std::string Write(const FieldKind& kind, const void* value, bool pretty);
void Read(const FieldKind& kind, void* value, std::string_view text);
}  // namespace json

/// The fields in order of declaration. Fields without a text form, such as references to scene objects, are left out.
template <class T>
std::string ToJson(const T& record, bool pretty = false) {
  return json::Write(KindOf<T>, &record, pretty);
}

/// Fields without a key stay as they are, unknown keys are passed over. Throws FormatError; text that is no JSON
/// changes nothing.
template <class T>
void FromJson(std::string_view text, T& record) {
  json::Read(KindOf<T>, &record, text);
}

}  // namespace platform
