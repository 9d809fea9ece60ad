/*
 * Finds out what a node class needs by constructing a sample of it. While the sample is built, its
 * component fields report themselves to the current recorder, and DescribeNode turns the records
 * into field offsets and a shared NodeDescription.
 */
#include "framework/entity.h"
#include "framework/node.h"

namespace game {

/// Collects the fields of a sample node while it is constructed.
struct NodeRecorder {
  struct Seen {
    const ClassInfo* Type;
    const ComponentField* Place;
    bool Excluded;
  };
  std::vector<Seen> Fields;
};

NodeRecorder* ComponentField::recorder = nullptr;

// Needs a current recorder, which DescribeNode sets only while `make` runs.
void ComponentField::Record(const ClassInfo& type, bool excluded) {
  recorder->Fields.push_back({&type, this, excluded});
}

const NodeClassInfo& DescribeNode(const ClassInfo& type, Node* (*make)()) {
  static unsigned count = 0;
  NodeRecorder fields;
  // The previous recorder is put back afterwards, so a nested call does not lose the records of
  // the outer one.
  NodeRecorder* outer = std::exchange(ComponentField::recorder, &fields);
  Node* sample = make();
  ComponentField::recorder = outer;

  auto* info = new NodeClassInfo{
      .NodeType = &type, .Make = make, .ComponentFields = {}, .Description = nullptr, .Index = count++};
  NodeDescription::Types required, excluded;
  for (const NodeRecorder::Seen& field : fields.Fields) {
    if (field.Excluded) {
      excluded.push_back(field.Type);
      continue;
    }
    required.push_back(field.Type);
    // The offset holds for every node of this class: a sample at 1000 with a field at 1016 gives
    // 16. Excluded fields get no offset, as they never hold a component.
    std::size_t offset = reinterpret_cast<const char*>(field.Place) - reinterpret_cast<const char*>(sample);
    info->ComponentFields.push_back({field.Type, offset});
  }
  info->Description = &NodeDescription::Of(required, excluded);
  ::operator delete(sample);
  return *info;
}

void NodeClassInfo::SetComponentField(Node& node, const ClassInfo& type, IComponent* component) const {
  for (const Field& field : ComponentFields) {
    if (field.Type == &type) ComponentIn(node, field) = component;
  }
}

std::string Node::ToText() const { return Entity ? Entity->ToText() : std::string("unbound node"); }

}  // namespace game
