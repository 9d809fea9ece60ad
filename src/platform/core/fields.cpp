/*
 * Splits name lists, looks up enumeration values and names in both directions, and copies the
 * fields of one object to another through their kinds.
 */
#include "platform/core/fields.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace platform {

std::string_view NextName(std::string_view& names) {
  std::size_t comma = names.find(',');
  std::string_view name = names.substr(0, comma);
  // If only blanks follow the comma, the search gives npos and min turns it into the end of the
  // text. "A, B" leaves "B", and "B" leaves an empty text, which ends the loop in EnumTable.
  names.remove_prefix(comma == names.npos ? names.size()
                                          : std::min(names.find_first_not_of(" \n", comma + 1), names.size()));
  return name.substr(0, name.find_last_not_of(" \n") + 1);
}

void CopyFields(Described& to, Described& from, const CloneTable& clones) {
  auto target = FieldsOf(to), source = FieldsOf(from);
  // Fields are paired by position, which works because one class visits its fields in one order.
  for (std::size_t i = 0; i < target.size(); ++i) target[i].Kind->Copy(target[i].Value, source[i].Value, clones);
}

EnumTable::EnumTable(std::string_view text, std::initializer_list<std::int64_t> numbers) : values(numbers) {
  while (!text.empty()) names.push_back(NextName(text));
}

std::string_view EnumTable::NameOf(std::int64_t value) const {
  // If two names share a value, the first one is returned.
  auto found = std::find(values.begin(), values.end(), value);
  return found == values.end() ? std::string_view() : names[found - values.begin()];
}

std::optional<std::int64_t> EnumTable::ValueOf(std::string_view name) const {
  auto found = std::find(names.begin(), names.end(), name);
  if (found == names.end()) return std::nullopt;
  return values[found - names.begin()];
}

}  // namespace platform
