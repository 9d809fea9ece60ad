/*
 * Builds components from class names and texts by means of the reflected class descriptions. Add
 * creates an object and hands its fields, in order, to ReadValue; Join makes a group component
 * from a key. Both collect into List and return the object itself, so calls can be chained.
 */
#include "app/practice/named_components.h"

#include "net/protocol/shared_marker.h"

namespace game {
namespace {

bool ReadValue(const FieldKind& kind, void* field, const std::string& text) {
  if (!kind.Element) return kind.ReadText && kind.ReadText(field, text);
  bool isRead = true;
  for (std::size_t start = 0; start < text.size();) {
    // An optional takes the whole text as its one element, commas included; a list is cut at each
    // comma, so "3,5" adds 3 and 5. Empty text adds nothing and counts as read.
    const std::size_t end = kind.IsOptional ? text.size() : std::min(text.find(',', start), text.size());
    kind.Add(field, [&](void*, void* element) {
      isRead &= ReadValue(*kind.Element, element, text.substr(start, end - start));
    });
    start = end + 1;
  }
  return isRead;
}

}  // namespace

NamedComponents& NamedComponents::Add(std::string_view name, const Values& values) {
  const ClassInfo* type = ClassInfo::Find(name);
  if (!type || !type->Make || !type->Is(ClassOf<SharedMarker>())) return *this;
  std::shared_ptr<Described> object(type->Create());
  auto component = std::dynamic_pointer_cast<IComponent>(object);
  if (!component) return *this;
  const std::vector<FieldEntry> fields = FieldsOf(*object);
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (i < fields.size() && ReadValue(*fields[i].Kind, fields[i].Value, values[i])) continue;
    // A bad value is only noted, counted from 1; the component still joins the list.
    Mismatches.push_back(FormatText("{0}, value {1}: {2}", name, i + 1, values[i]));
  }
  List.push_back(std::move(component));
  return *this;
}

NamedComponents& NamedComponents::Join(std::string_view group, EntityId key) {
  const ClassInfo* type = ClassInfo::Find(group);
  if (type && type->MakeKeyed) {
    List.push_back(std::dynamic_pointer_cast<IComponent>(std::shared_ptr<Described>(type->MakeKeyed(key))));
  }
  return *this;
}

}  // namespace game
