/*
 * Copies values from a config node into the fields of an object. A local visitor first lists the
 * fields, then the loop looks up each one under the key that `naming` makes from its name.
 */
#include "services/util/scene_object_util.h"

namespace game {

void SceneObjectUtil::ApplyProperties(Described& target, IConfigNode& node, std::string (*naming)(std::string_view)) {
  struct Fields : FieldVisitor {
    std::vector<FieldEntry> Entries;
    void Field(std::string_view name, const FieldKind& kind, void* value) override {
      // Stores addresses only, so the kind and the value must outlive the visit.
      Entries.push_back({name, &kind, value});
    }
  } fields;
  target.VisitFields(fields);
  for (const FieldEntry& field : fields.Entries) {
    std::string key = naming(field.Name);
    if (!node.HasKey(key)) continue;
    // An error ends only this field; the loop goes on with the next.
    try {
      node.ReadField(key, *field.Kind, field.Value);
    } catch (const Error& error) {
      Debug::Log(FormatText("{0}.{1} keeps its value: {2}", ClassOf(target).Name, field.Name, error.Message()));
    }
  }
}

}  // namespace game
