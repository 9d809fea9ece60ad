/*
 * Finds the registered classes that can be shared, and creates filled objects of them. ClassesOf
 * selects the classes; MakeAny creates one object and sends a Filler through its fields, with the
 * values of this ServerTalk.
 */
#include "support/server_talk.h"

#include "services/boot/engine_access.h"

namespace test {
namespace {

using namespace game;

struct Filler : FieldVisitor {
  explicit Filler(const ServerTalk& talk) : Talk(talk) {}
  // A kind that fits no branch keeps the value from its creation. Integers are cut off, so a
  // Number of 2.9 gives 2.
  void Field(std::string_view, const FieldKind& kind, void* value) override {
    if (kind.Type == typeid(float)) {
      *static_cast<float*>(value) = Talk.Number;
    } else if (kind.Type == typeid(int)) {
      *static_cast<int*>(value) = TruncToInt32(Talk.Number);
    } else if (kind.Type == typeid(std::uint8_t)) {
      *static_cast<std::uint8_t*>(value) = static_cast<std::uint8_t>(TruncToInt32(Talk.Number));
    } else if (kind.Type == typeid(EntityId)) {
      *static_cast<EntityId*>(value) = Talk.Id;
    } else if (kind.Type == typeid(std::shared_ptr<IEntity>)) {
      *static_cast<std::shared_ptr<IEntity>*>(value) = EngineAccess::CreateEntity("Unknown").Share();
    } else if (kind.Fields) {
      // The same visitor goes into the nested object, so its fields get the same values.
      kind.Fields(value, *this);
    } else if (kind.Add) {
      // A list has no key kind, so only its element is filled. A map gets its key from the same
      // values.
      kind.Add(value, [&](void* key, void* element) {
        if (kind.Key) Field("", *kind.Key, key);
        Field("", *kind.Element, element);
      });
    }
  }
  const ServerTalk& Talk;
};

}  // namespace

std::vector<const ClassInfo*> ServerTalk::ClassesOf(const ClassInfo& base, const std::set<std::string_view>& except) {
  std::vector<const ClassInfo*> classes;
  for (unsigned i = 0; i < ClassCount(); ++i) {
    const ClassInfo& type = ClassAt(i);
    const bool isShared = type.Make && type.Is(ClassOf<SharedMarker>()) && type.Is(base);
    if (isShared && !type.Is(ClassOf<Behaviour>()) && !except.contains(type.Name)) classes.push_back(&type);
  }
  return classes;
}

std::shared_ptr<Described> ServerTalk::MakeAny(const ClassInfo& type) const {
  std::shared_ptr<Described> made(type.Create());
  Filler filler(*this);
  made->VisitFields(filler);
  return made;
}

}  // namespace test
