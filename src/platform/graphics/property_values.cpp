/*
 * Numbers the names of shader properties and stores values by these numbers. The first use of a
 * name adds it to a table that is never freed, and later uses find the same number. PropertyValues
 * keeps its entries sorted, so that Set and Find can use a binary search.
 */
#include "platform/graphics/property_values.h"

#include <algorithm>
#include <deque>
#include <string>
#include <unordered_map>

namespace platform {
namespace {

struct PropertyNames {
  std::deque<std::string> Names;
  std::unordered_map<std::string_view, int> Ids;  // keys point into Names, whose elements never move
};
PropertyNames& Known() {  // a function, because static initialisers use it in any order
  static auto& names = *new PropertyNames;
  return names;
}

}  // namespace

PropertyId::PropertyId(std::string_view name) {
  auto& [names, ids] = Known();
  auto found = ids.find(name);
  if (found == ids.end()) {
    const std::string& kept = names.emplace_back(name);
    // The key must view the kept string, as the caller's text may be gone later. The size after
    // insertion is the number, so the first name gets 1.
    found = ids.emplace(kept, static_cast<int>(names.size())).first;
  }
  Id = found->second;
}

std::string_view PropertyId::Name() const { return At(Known().Names, Id - 1); }

namespace {
bool IsBefore(const std::pair<int, PropertyValue>& entry, int id) { return entry.first < id; }
}  // namespace

void PropertyValues::Set(PropertyId property, PropertyValue value) {
  auto place = std::lower_bound(values.begin(), values.end(), property.Id, IsBefore);
  if (place != values.end() && place->first == property.Id) {
    place->second = std::move(value);
  } else {
    // Inserting here keeps the order, but can invalidate pointers that Find returned earlier.
    values.emplace(place, property.Id, std::move(value));
  }
}

const PropertyValue* PropertyValues::Find(PropertyId property) const {
  auto place = std::lower_bound(values.begin(), values.end(), property.Id, IsBefore);
  return place != values.end() && place->first == property.Id ? &place->second : nullptr;
}

int PropertyValues::GetInt(PropertyId property) const { return TruncToInt32(Get<double>(property)); }

}  // namespace platform
