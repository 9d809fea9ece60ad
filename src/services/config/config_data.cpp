/*
 * Gives typed access to one document, a mapping whose values are empty, texts, lists or further
 * mappings. Most reads look the key up through Value, which throws if it is missing, and then
 * check the kind. Nested nodes and converted objects are cached; GetObject hands out deep copies
 * of the cached object until sharing is switched on. Merge changes the mapping in place and leaves
 * the object cache alone, so it belongs before the first conversion.
 */
#include "services/config/config_data.h"

#include "services/config/yaml_text.h"

namespace game {
namespace {

void MergeMaps(ConfigMap& target, const ConfigMap& source);

// Merges one key by the kinds of both values. The text "a" with incoming "b" becomes "b", the list
// [1, 2] with [3] becomes [1, 2, 3], and mappings are merged recursively. Different kinds throw,
// unless one of them is empty.
void MergeValue(const std::string& key, ConfigValue& existing, const ConfigValue& incoming) {
  if (incoming.index() == 0) return;  // an empty value ("key:") changes nothing
  if (existing.index() == 0) {
    // Lists and mappings are taken over by pointer, so a later merge into the target also changes
    // the source. Callers that need the source again must merge a copy.
    existing = incoming;
  } else if (existing.index() != incoming.index()) {
    throw ConfigMergeException(
        FormatText("\"{0}\" is {1} in one file and {2} in another", key, KindOfValue(existing), KindOfValue(incoming)));
  } else if (ConfigMap* map = existing.Map()) {
    MergeMaps(*map, *incoming.Map());
  } else if (ConfigList* list = existing.List()) {
    ConfigList more = *incoming.List();  // a copy, because both can be the same list
    list->insert(list->end(), more.begin(), more.end());
  } else {
    existing = incoming;
  }
}

void MergeMaps(ConfigMap& target, const ConfigMap& source) {
  // Without this check, a mapping merged into itself would double its lists: [1, 2] would become
  // [1, 2, 1, 2].
  if (&target == &source) return;
  // For a new key, target[key] first adds an empty value, which MergeValue then replaces. A source
  // entry without a value therefore still makes the key exist.
  for (auto& [key, incoming] : source) MergeValue(key, target[key], incoming);
}

[[noreturn]] void RefuseType(std::string_view key, std::string_view expected, const ConfigValue& value) {
  throw ConfigValueTypeException(FormatText("\"{0}\" should be {1}, but is {2}", key, expected, KindOfValue(value)));
}

/// Copies the objects that a copied object still shares with the original.
struct OwnParts : FieldVisitor {
  void Field(std::string_view, const FieldKind& kind, void* value) override { Value(kind, value); }

  // Handles a value by its kind: objects are replaced by copies, structures are entered field by
  // field, and containers element by element, so objects inside lists are copied too. Other values
  // need no work, because CopyFields has already copied them.
  void Value(const FieldKind& kind, void* value) {
    if (kind.Base) {
      if (Described* object = kind.Object(value)) {
        // A null copy means that the class cannot be created; the field then goes on sharing the
        // object.
        if (auto copy = CopyOf(*object)) kind.SetObject(value, copy);
      }
    } else if (kind.Fields) {
      kind.Fields(value, *this);
    } else if (kind.Element) {
      kind.Each(value, [&](void*, void* element) { Value(*kind.Element, element); });
    }
  }

  // CopyFields comes first and leaves the copy pointing at the original's parts; the visitor then
  // replaces those parts. An object that two fields share ends up as two separate copies.
  static std::shared_ptr<Described> CopyOf(Described& object) {
    const ClassInfo& type = ClassOf(object);
    if (!DeepCopy::CanCreate(type)) return nullptr;
    std::shared_ptr<Described> copy(type.Create());
    CopyFields(*copy, object);
    OwnParts parts;
    copy->VisitFields(parts);
    return copy;
  }
};

}  // namespace

ConfigValue DeepCopy::Copy(const ConfigValue& value) {
  if (ConfigList* list = value.List()) {
    auto copy = std::make_shared<ConfigList>();
    for (const ConfigValue& element : *list) copy->push_back(Copy(element));
    return copy;
  }
  if (ConfigMap* map = value.Map()) {
    auto copy = std::make_shared<ConfigMap>();
    for (auto& [key, element] : *map) copy->Add(key, Copy(element));
    return copy;
  }
  // Neither a list nor a mapping, so there is nothing nested to copy.
  return value;
}

// Returns the original itself if it is null or its class cannot be created, so the result is not
// always a separate object.
std::shared_ptr<Described> DeepCopy::Copy(const std::shared_ptr<Described>& object) {
  auto copy = object ? OwnParts::CopyOf(*object) : nullptr;
  return copy ? copy : object;
}

std::shared_ptr<ConfigData> ConfigData::Create(std::shared_ptr<ConfigMap> map) {
  return std::make_shared<ConfigData>(std::move(map));
}

const ConfigValue& ConfigData::Value(std::string_view key) const {
  if (const ConfigValue* value = Map->Find(key)) return *value;
  throw ConfigKeyMissingException(std::string(key));
}

std::shared_ptr<IConfigNode> ConfigData::Get(std::string_view key) {
  if (auto* known = nodeCache.Find(key)) return *known;
  const ConfigValue& value = Value(key);
  // Stores a new mapping for an empty value in the document itself, so that changes through the
  // returned node are kept. The reference `value` points at the same entry and sees the new
  // mapping.
  if (value.index() == 0) (*Map)[std::string(key)] = std::make_shared<ConfigMap>();
  auto* map = std::get_if<std::shared_ptr<ConfigMap>>(&value);
  if (!map) RefuseType(key, "a mapping", value);
  return nodeCache[std::string(key)] = Create(*map);
}

std::string ConfigData::GetString(std::string_view key) {
  const ConfigValue& value = Value(key);
  if (value.index() == 0) return {};
  if (const std::string* text = value.Text()) return *text;
  RefuseType(key, "a text", value);
}

ConfigValue ConfigData::GetEntries(std::string_view key) { return Map->At(key); }

// An empty result means a missing key or a key without a value; HasKey tells them apart.
ConfigValue ConfigData::TryGetEntries(std::string_view key) {
  const ConfigValue* value = Map->Find(key);
  return value ? *value : ConfigValue();
}

// Creates new nodes on each call, unlike Get, but they wrap the document's own mappings.
std::vector<std::shared_ptr<IConfigNode>> ConfigData::GetNodes(std::string_view key) {
  std::vector<std::shared_ptr<IConfigNode>> nodes;
  for (const ConfigValue& element : GetList(key)) {
    auto* map = std::get_if<std::shared_ptr<ConfigMap>>(&element);
    if (!map) RefuseType("an element of " + std::string(key), "a mapping", element);
    nodes.push_back(Create(*map));
  }
  return nodes;
}

// The returned list is a copy, but lists and mappings inside it are still shared with the
// document.
ConfigList ConfigData::GetList(std::string_view key) {
  const ConfigValue& value = Value(key);
  if (value.index() == 0) return {};
  if (ConfigList* list = value.List()) return *list;
  RefuseType(key, "a list", value);
}

// Converts the whole document at most once for each class; the class alone is the cache key.
std::shared_ptr<Described> ConfigData::CachedObject(const ClassInfo& type) {
  if (auto* known = objectCache.Find(&type)) return *known;
  return objectCache[&type] = YamlService->ConvertTo(*this, type);
}

std::shared_ptr<Described> ConfigData::GetObject(const ClassInfo& type) {
  auto object = CachedObject(type);
  return isShared ? object : DeepCopy::Copy(object);
}

// The flag applies to the whole document, not just to this class, and passing false makes
// GetObject copy again. It is set only after the conversion has succeeded.
std::shared_ptr<Described> ConfigData::GetObjectShared(const ClassInfo& type, bool shared) {
  auto object = CachedObject(type);
  isShared = shared;
  return object;
}

void ConfigData::ReadInto(Described& object) { YamlService->Read(Map, KindOf<Described>, &object); }

void ConfigData::ReadField(std::string_view key, const FieldKind& kind, void* field) {
  // Outside the try block, so a missing key stays a ConfigKeyMissingException, while conversion
  // errors are rethrown with the key in front.
  const ConfigValue& value = Value(key);
  try {
    YamlService->Read(value, kind, field);
  } catch (const Error& error) {
    throw ConfigValueTypeException(FormatText("\"{0}\": {1}", key, error.Message()), std::current_exception());
  }
}

void ConfigData::Merge(const ConfigData& other) { MergeMaps(*Map, *other.Map); }

// Only texts are written out; other values appear as the name of their kind.
std::string ConfigData::ToText() const {
  std::string text;
  for (auto& [key, value] : *Map) {
    if (!text.empty()) text += '\n';
    text += key + ": " + (value.Text() ? *value.Text() : std::string(KindOfValue(value)));
  }
  return text;
}

}  // namespace game
