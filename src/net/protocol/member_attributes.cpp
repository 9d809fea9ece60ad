/*
 * Keeps the send order and minimum version of fields in one table, filled by static objects and
 * searched through the base classes.
 */
#include "net/protocol/member_attributes.h"

namespace game {

static auto& Known() {
  // Created on first use, because static objects in other source files may call Set before this
  // file's own statics exist. The key does not copy the name, so its characters must outlive the
  // table.
  static std::map<std::pair<const ClassInfo*, std::string_view>, MemberAttributes> known;
  return known;
}

MemberAttributes MemberAttributes::Of(const ClassInfo& type, std::string_view field) {
  auto found = Known().find({&type, field});
  // An entry of the class itself is returned whole: if it sets only Order, a MinVersion from a
  // base class is not merged in.
  if (found != Known().end()) return found->second;
  for (const ClassInfo* base : type.DirectBases()) {
    const MemberAttributes inherited = Of(*base, field);
    if (inherited.Order != INT32_MAX || inherited.MinVersion != 0) return inherited;
  }
  return {};
}

void ProtocolOrderAttribute::Set(const ClassInfo& type, std::string_view field, std::int32_t order) {
  Known()[{&type, field}].Order = order;
}

void ProtocolMinVersionAttribute::Set(const ClassInfo& type, std::string_view field, std::int32_t version) {
  Known()[{&type, field}].MinVersion = version;
}

}  // namespace game
