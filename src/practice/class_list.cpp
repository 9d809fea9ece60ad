/*
 * Builds a text that describes the classes of the network protocol, from the same registration
 * that a connection would use. `ClassList::Text` collects the registered classes, and `Describer`
 * creates a default object of a class to read its fields, their types and their default values.
 * Types of fields are followed recursively, so records and enumerations get lines of their own
 * although nobody asked for them. The lines gather in one sorted set and are joined at the end.
 */
#include "practice/class_list.h"

#include "framework/entities/entity_internal.h"
#include "framework/entities/template_registry.h"
#include "framework/group.h"
#include "net/movement/movement_packet.h"
#include "net/protocol/object_codec.h"
#include "net/protocol/protocol.h"
#include "net/protocol/value_codecs.h"
#include "net/sharing/commands.h"
#include "net/sharing/shared_types.h"
#include "services/loop/game_time.h"

namespace game {
namespace {

// Notes the classes while they are registered. The base must still be called, because the protocol
// is later needed to put the fields in order.
class KnownClasses : public Protocol {
 public:
  std::set<const ClassInfo*> All;
  void Register(const ClassInfo& type) override {
    Protocol::Register(type);
    All.insert(&type);
  }
};

class Describer {
 public:
  explicit Describer(const IProtocol& protocol) : protocol(protocol) {}

  // Sorted by text, so the result does not depend on the order of `KnownClasses::All`, which
  // follows addresses in memory.
  std::set<std::string> Lines;

  void AddClass(const ClassInfo& type) {
    const std::string number = FormatText("{0} {1:X16}", type.Name, TypeUid::Get(type));
    // A keyed class gets just its name and number, and no object of it is created.
    if (type.MakeKeyed) return Add("group " + number);
    // The field entries point into this object, so it must live until `Fields` has returned.
    const std::unique_ptr<Described> object(type.Create());
    const char* kind = type.Is(ClassOf<IComponent>()) ? "component" : type.Is(ClassOf<EcsEvent>()) ? "event" : "value";
    Add(FormatText("{0} {1}{2}", kind, number, Fields(type, FieldsOf(*object))));
  }

 private:
  void Add(std::string line) { Lines.insert(std::move(line)); }

  // Returns an empty text for a class without fields. Otherwise a colon precedes the first field
  // and commas the others, as in ": Level int32, Speed float = 5". Calling `TypeOf` can add
  // further lines on the way.
  std::string Fields(const ClassInfo& owner, std::vector<FieldEntry> entries) {
    std::string text;
    for (const FieldEntry& field : FieldCodecs::InOrder(protocol, owner, std::move(entries)))
      text += FormatText("{0} {1} {2}{3}", text.empty() ? ":" : ",", field.Name, TypeOf(*field.Kind, field.Value),
                         Default(*field.Kind, field.Value));
    return text;
  }

  /// Returns the default value of a number, such as " = 5". Returns an empty text for 0.
  static std::string Default(const FieldKind& kind, const void* value) {
    // Compares texts, so one test serves numbers of different types. Eight zero bytes are enough
    // to be read as a number of up to 64 bits.
    const std::int64_t nothing = 0;
    if (!kind.IsNumber || kind.WriteText(value) == kind.WriteText(&nothing)) return "";
    return " = " + kind.WriteText(value);
  }

  /// Returns the name of a field's type, such as `list<int32>`. Adds a line for each record or enumeration that is new.
  std::string TypeOf(const FieldKind& kind, void* value) {
    static const std::map<const std::type_info*, const char*> basic{{&typeid(bool), "bool"},
                                                                    {&typeid(std::int8_t), "int8"},
                                                                    {&typeid(std::uint8_t), "uint8"},
                                                                    {&typeid(std::int16_t), "int16"},
                                                                    {&typeid(std::int32_t), "int32"},
                                                                    {&typeid(std::int64_t), "int64"},
                                                                    {&typeid(float), "float"},
                                                                    {&typeid(double), "double"},
                                                                    {&typeid(std::string), "text"},
                                                                    {&typeid(GameTime), "moment"},
                                                                    {&typeid(DateTime), "moment"},
                                                                    {&typeid(const ClassInfo*), "class"},
                                                                    {&typeid(EntityPointer), "entity"},
                                                                    {&typeid(ComponentPointer), "object"},
                                                                    {&typeid(MovementState), "MovementState"},
                                                                    {&typeid(MovementPacket), "MovementPacket"}};
    // The basic types come first, so a type in this table is not examined for elements or fields.
    if (auto found = basic.find(&kind.Type); found != basic.end()) return found->second;
    // A field that holds an object by its base class is named after that base, because the actual
    // class can differ.
    if (kind.Base) return FormatText("object<{0}>", kind.Base().Name);
    if (kind.Element) return Container(kind, value);
    const ClassInfo& type = FindClass(kind.Type);
    // The name is entered before the fields are visited. A record that contains a list of itself
    // therefore finds its name here and the recursion ends. It also gives a record that several
    // classes use a single line.
    if (kind.Fields && names.insert(&type).second) {
      // Collects the fields of a nested record. The entries point into `value`, so they are used
      // at once, while the object around them exists.
      struct : FieldVisitor {
        std::vector<FieldEntry> Entries;
        void Field(std::string_view name, const FieldKind& kind, void* value) override {
          Entries.push_back({name, &kind, value});
        }
      } record;
      kind.Fields(value, record);
      Add(FormatText("record {0}{1}", type.Name, Fields(type, std::move(record.Entries))));
    } else if (kind.IsNumber && names.insert(&type).second) {
      Add(FormatText("enumeration {0}{1}", type.Name, Values(kind)));
    }
    return std::string(type.Name);
  }

  // Containers in a default object are usually empty, so where possible an element is added, to
  // have a value whose type can be described. A map from numbers to texts becomes
  // `dictionary<int32, text>`.
  std::string Container(const FieldKind& kind, void* value) {
    std::string key, element;
    const auto describe = [&](void* keyPlace, void* place) {
      if (kind.Key) key = TypeOf(*kind.Key, keyPlace) + ", ";
      element = TypeOf(*kind.Element, place);
    };
    // The names of key and element are filled in by `describe`, so it has to run before the text
    // is put together.
    kind.Add ? kind.Add(value, describe) : kind.Each(value, describe);
    return FormatText("{0}<{1}{2}>", kind.Key ? "dictionary" : kind.IsOptional ? "optional" : "list", key, element);
  }

  // Finds the names by trial: a number is read as text and written again. If something other than
  // the number comes back, it is the name of that value. With names for 0 and 2, the result looks
  // like ": 0 None, 2 Fire". Values outside 0 to 255 are not listed.
  static std::string Values(const FieldKind& kind) {
    std::string text;
    for (int number = 0; number < 256; ++number) {
      std::int64_t value = 0;
      kind.ReadText(&value, std::to_string(number));
      const std::string name = kind.WriteText(&value);
      if (name != std::to_string(number)) text += FormatText("{0} {1} {2}", text.empty() ? ":" : ",", number, name);
    }
    return text;
  }

  // Not owned; the protocol must outlive the describer, as it does in `ClassList::Text`.
  const IProtocol& protocol;
  std::set<const ClassInfo*> names;  // records and enumerations that already have a line
};

}  // namespace

std::string ClassList::Text() {
  KnownClasses protocol;
  // Must run before the describer is used, because it fills both the protocol and the set of
  // classes.
  SharedTypeRegistrar(protocol).RegisterAll();
  Describer describer(protocol);
  for (const ClassInfo* type : protocol.All) describer.AddClass(*type);
  std::string text;
  for (const std::string& line : describer.Lines) text += line + "\n";
  return text;
}

}  // namespace game
