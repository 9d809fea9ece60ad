/*
 * Moves values between parsed YAML and the fields of objects, guided by the FieldKind of each
 * field. Reader and Writer both recurse through a method named Value, which asks the registered
 * converters first and then picks a case by what the kind offers. Reader also hands a chain of
 * Place records down, so that an error can name the setting. YamlService creates a Reader or
 * Writer for each call and connects them with ParseYaml and WriteYaml.
 */
#include "services/config/yaml_service.h"

#include "framework/injected.h"
#include "platform/machine/files.h"
#include "services/config/config_data.h"
#include "services/config/yaml_text.h"

namespace game {
namespace {

constexpr std::string_view ClassKey = "class";  // names the class of an object if there are several

using Converters = std::vector<std::shared_ptr<IYamlTypeConverter>>;

// Null means that no converter accepts the type, and the built-in cases of Reader or Writer apply.
IYamlTypeConverter* ConverterFor(const Converters& converters, const FieldKind& kind) {
  for (auto& converter : converters) {
    if (converter->Accepts(kind.Type)) return converter.get();
  }
  return nullptr;
}

/// Describes the place of a value in a document, such as "turret.guns[2].damage".
struct Place {
  // Points into the caller's stack frame, so a Place is valid only while the call that made it is
  // running.
  const Place* Parent = nullptr;
  std::string_view Key;
  int Index = -1;

  // Builds the text from the outermost place inwards: "guns", then "guns[2]", then
  // "guns[2].damage". The root has neither key nor index and gives an empty text, which is why the
  // first key gets no dot in front.
  std::string ToText() const {
    std::string text = Parent ? Parent->ToText() : std::string();
    if (Index >= 0) return text + "[" + std::to_string(Index) + "]";
    return text.empty() ? std::string(Key) : text + "." + std::string(Key);
  }
};

class Reader {
 public:
  explicit Reader(const Converters& converters) : converters(converters) {}

  // The order of the cases matters. A converter comes first and therefore also receives empty
  // values. Empty values come next, because the later cases expect content. Optional values and
  // mappings use Element too, so both must be tested before the plain list case.
  void Value(const ConfigValue& source, const FieldKind& kind, void* value, const Place& place) const {
    if (auto* converter = ConverterFor(converters, kind)) {
      converter->Read(source, value);
    } else if (source.index() == 0) {
      Empty(kind, value, place);
    } else if (kind.IsOptional) {
      kind.Clear(value);
      // The wrapper has no place of its own in the document, so the inner value is read from the
      // same source and reported at the same place.
      kind.Add(value, [&](void*, void* element) { Value(source, *kind.Element, element, place); });
    } else if (kind.Key) {
      Entries(source, kind, value, place);
    } else if (kind.Element) {
      Elements(source, kind, value, place);
    } else if (kind.ReadText) {
      const std::string* text = source.Text();
      // Switch sees the text only after ReadText has refused it.
      if (!text || !(kind.ReadText(value, *text) || Switch(kind, value, *text))) Refuse(source, kind, place);
    } else if (kind.Fields) {
      Record(source, [&](FieldVisitor& visitor) { kind.Fields(value, visitor); }, kind, place);
    } else if (kind.Base) {
      Varied(source, kind, value, place);
    } else {
      Fail(place, FormatText("a document cannot contain a {0}", FindClass(kind.Type).Name));
    }
  }

 private:
  [[noreturn]] static void Fail(const Place& place, const std::string& what) {
    std::string where = place.ToText();
    throw YamlException(where.empty() ? what : where + ": " + what);
  }
  [[noreturn]] static void Refuse(const ConfigValue& source, const FieldKind& kind, const Place& place) {
    const std::string* text = source.Text();
    Fail(place, FormatText("{0} is not a valid {1}", text ? "\"" + *text + "\"" : std::string(KindOfValue(source)),
                           kind.Type == typeid(std::string) ? "text" : FindClass(kind.Type).Name));
  }

  /// Reads a key without a value as an empty text, list or record. Numbers need a value.
  static void Empty(const FieldKind& kind, void* value, const Place& place) {
    // Whatever can be cleared becomes empty, an object field becomes null, and a record with fixed
    // fields keeps the values it has. Other kinds must accept an empty text, which is not even
    // tried for numbers.
    if (kind.Clear) {
      kind.Clear(value);
    } else if (kind.Base) {
      kind.SetObject(value, nullptr);
    } else if (!kind.Fields && !(kind.ReadText && !kind.IsNumber && kind.ReadText(value, ""))) {
      Fail(place, "the value is missing");
    }
  }

  // The result tells whether the text was understood, not what it means: "off" stores false and
  // returns true.
  static bool Switch(const FieldKind& kind, void* value, std::string_view text) {  // accepts yes, no, on and off
    if (kind.Type != typeid(bool)) return false;
    bool isOn = EqualsIgnoreCase(text, "yes") || EqualsIgnoreCase(text, "on");
    if (!isOn && !EqualsIgnoreCase(text, "no") && !EqualsIgnoreCase(text, "off")) return false;
    *static_cast<bool*>(value) = isOn;
    return true;
  }

  void Entries(const ConfigValue& source, const FieldKind& kind, void* value, const Place& place) const {
    ConfigMap* map = source.Map();
    if (!map) Fail(place, FormatText("expected a mapping, not {0}", KindOfValue(source)));
    // Entries that the field held before are dropped, so the document replaces them and does not
    // add to them.
    kind.Clear(value);
    for (auto& [key, entry] : *map) {
      Place here{&place, key};
      kind.Add(value, [&](void* keyValue, void* element) {
        // Keys are texts in the document. Reading them through Value as well allows other key
        // types, and a bad key is reported at its own place.
        Value(key, *kind.Key, keyValue, here);
        Value(entry, *kind.Element, element, here);
      });
    }
  }

  void Elements(const ConfigValue& source, const FieldKind& kind, void* value, const Place& place) const {
    ConfigList* list = source.List();
    if (!list) Fail(place, FormatText("expected a list, not {0}", KindOfValue(source)));
    int index = 0;
    // Counts each slot it is called for, even if the list has no element left for it. The check
    // for fixed arrays below depends on this.
    auto read = [&](void*, void* element) {
      if (index < static_cast<int>(list->size())) Value((*list)[index], *kind.Element, element, {&place, {}, index});
      ++index;
    };
    if (kind.Add) {
      kind.Clear(value);
      for (std::size_t i = 0; i < list->size(); ++i) kind.Add(value, read);
    } else {  // an array of fixed length
      kind.Each(value, read);
      // For an array of three, index ends at 3 whatever the list holds. A list of two fails with
      // "expected 3 values, not 2", and a list of five fails as well. The slots that had an
      // element are already overwritten by then.
      if (index != static_cast<int>(list->size())) {
        Fail(place, FormatText("expected {0} values, not {1}", index, list->size()));
      }
    }
  }

  // Reads a mapping into named fields. Fields that the document does not mention keep their
  // values, while a key without a field is an error. The key in `known` is skipped, because the
  // caller has handled it.
  template <class Visit>
  void Record(const ConfigValue& source, const Visit& visit, const FieldKind& kind, const Place& place,
              std::string_view known = {}) const {
    ConfigMap* map = source.Map();
    if (!map) Refuse(source, kind, place);
    struct Fields : FieldVisitor {
      OrderedMap<std::string, FieldEntry> ByKey;
      void Field(std::string_view name, const FieldKind& fieldKind, void* value) override {
        ByKey[LowerFirstNaming(name)] = {name, &fieldKind, value};
      }
    } fields;
    // This visit only collects names and addresses. The loop below then writes the values in the
    // order of the document.
    visit(fields);
    for (auto& [key, entry] : *map) {
      if (key == known) continue;
      FieldEntry* field = fields.ByKey.Find(key);
      if (!field) {
        std::string names;
        for (auto& [name, _] : fields.ByKey) names += (names.empty() ? "" : ", ") + name;
        Fail({&place, key}, "unknown setting; known settings: " + (names.empty() ? "none" : names));
      }
      Value(entry, *field->Kind, field->Value, {&place, key});
    }
  }

  // Creates an object of the base class, or of the subclass that the document names, and fills it.
  // The field receives the object last, so an error on the way leaves the old object in place.
  void Varied(const ConfigValue& source, const FieldKind& kind, void* value, const Place& place) const {
    ConfigMap* map = source.Map();
    if (!map) Refuse(source, kind, place);
    const ClassInfo* type = &kind.Base();
    if (const ConfigValue* name = map->Find(ClassKey)) {
      type = name->Text() ? ClassInfo::Find(*name->Text()) : nullptr;
      // Without the test against the base, a document could put an object of an unrelated class
      // into the field.
      if (!type || !type->Is(kind.Base()))
        Fail({&place, ClassKey}, "not a subclass of " + std::string(kind.Base().Name));
    }
    std::shared_ptr<Described> object(type->Create());
    // The class key is passed on as known, because Record would otherwise report it as an unknown
    // setting.
    Record(source, [&](FieldVisitor& visitor) { object->VisitFields(visitor); }, kind, place, ClassKey);
    kind.SetObject(value, object);
  }

  const Converters& converters;
};

class Writer {
 public:
  explicit Writer(const Converters& converters) : converters(converters) {}

  // Tests the kinds in nearly the same order as Reader, for the same reason: optional values and
  // mappings have an Element too.
  ConfigValue Value(const FieldKind& kind, void* value) const {
    if (auto* converter = ConverterFor(converters, kind)) return converter->Write(value);
    if (kind.IsOptional) {
      ConfigValue found;
      // An optional without a value never runs this function, so `found` stays empty and is
      // written as null.
      kind.Each(value, [&](void*, void* element) { found = Value(*kind.Element, element); });
      return found;
    }
    if (kind.Key) {
      auto map = std::make_shared<ConfigMap>();
      kind.Each(value, [&](void* key, void* element) {
        if (!kind.Key->WriteText) throw NotSupportedError("documents cannot have keys of this type");
        (*map)[kind.Key->WriteText(key)] = Value(*kind.Element, element);
      });
      return map;
    }
    if (kind.Element) {
      auto list = std::make_shared<ConfigList>();
      kind.Each(value, [&](void*, void* element) { list->push_back(Value(*kind.Element, element)); });
      return list;
    }
    if (kind.WriteText) return kind.WriteText(value);
    if (kind.Fields) return Record([&](FieldVisitor& visitor) { kind.Fields(value, visitor); });
    if (kind.Base) {
      Described* object = kind.Object(value);
      if (!object) return {};
      auto map = Record([&](FieldVisitor& visitor) { object->VisitFields(visitor); });
      // The class is named only if it differs from the base, which Reader assumes when the key is
      // missing. The comparison uses addresses, so it relies on one ClassInfo object per class.
      if (&ClassOf(*object) != &kind.Base()) (*map)[std::string(ClassKey)] = std::string(ClassOf(*object).Name);
      return map;
    }
    return {};  // references to scene objects are not written
  }

 private:
  template <class Visit>
  std::shared_ptr<ConfigMap> Record(const Visit& visit) const {
    // A local struct cannot reach the members of the enclosing Writer by itself, hence the
    // reference to it.
    struct Fields : FieldVisitor {
      const Writer& Owner;
      std::shared_ptr<ConfigMap> Map = std::make_shared<ConfigMap>();
      explicit Fields(const Writer& owner) : Owner(owner) {}
      void Field(std::string_view name, const FieldKind& kind, void* value) override {
        (*Map)[UpperFirstNaming(name)] = Owner.Value(kind, value);
      }
    } fields(*this);
    visit(fields);
    return fields.Map;
  }

  const Converters& converters;
};

}  // namespace

std::string UpperFirstNaming(std::string_view name) {
  if (name.empty()) return {};
  std::string first = TextCut(name, 0, 1);
  // Skips as many bytes as were cut off, not just one, so a first character of several bytes stays
  // whole.
  return ToUpper(first) + std::string(name.substr(first.size()));
}

std::shared_ptr<IConfigNode> YamlService::Load(const std::string& file) {
  // The file name goes along so that syntax errors can mention it. Parse has no name to give.
  return ConfigData::Create(ParseYaml(File::ReadAllText(file), file));
}

std::shared_ptr<IConfigNode> YamlService::Parse(std::string_view text) { return ConfigData::Create(ParseYaml(text)); }

std::shared_ptr<Described> YamlService::ConvertTo(IConfigNode& document, const ClassInfo& type) {
  std::shared_ptr<Described> object(type.Create());
  document.ReadInto(*object);
  return object;
}

std::shared_ptr<Described> YamlService::FromText(std::string_view text, const ClassInfo& type) {
  // Settings that the text leaves out keep the values from Create.
  std::shared_ptr<Described> object(type.Create());
  Read(ParseYaml(text), KindOf<Described>, object.get());
  return object;
}

std::string YamlService::ToText(Described& object) {
  return WriteYaml(Writer(converters).Value(KindOf<Described>, &object));
}

void YamlService::Save(Described& object, const std::string& file) { File::WriteAllText(file, ToText(object)); }

void YamlService::RegisterTypeConverter(std::shared_ptr<IYamlTypeConverter> converter) {
  converters.insert(converters.begin(), std::move(converter));
}

void YamlService::Read(const ConfigValue& source, const FieldKind& kind, void* value) {
  // The empty Place is the root to which nested keys and indexes are appended.
  Reader(converters).Value(source, kind, value, {});
}

void YamlServiceStep::Run() { ServiceRegistry::Instance().Register<IYamlService>(std::make_shared<YamlService>()); }

}  // namespace game
