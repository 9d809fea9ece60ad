#pragma once

#include <string>
#include <string_view>

#include "platform/core/fields.h"

namespace platform {

namespace json {
std::string Write(const FieldKind& kind, const void* value, bool pretty);
void Read(const FieldKind& kind, void* value, std::string_view text);
}  // namespace json

/// Writes the fields in order of declaration. Skips fields without a text form, such as references to scene objects.
template <class T>
std::string ToJson(const T& record, bool pretty = false) {
  return json::Write(KindOf<T>, &record, pretty);
}

/// Sets the fields that the text names, and ignores unknown names. Throws FormatError for an invalid value, and for
/// text that is not JSON, which changes no field.
template <class T>
void FromJson(std::string_view text, T& record) {
  json::Read(KindOf<T>, &record, text);
}

}  // namespace platform
