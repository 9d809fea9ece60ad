#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

struct ConfigKeyMissingException : Error {  // the message is the missing key
  using Error::Error;
};
struct ConfigValueTypeException : Error {
  using Error::Error;
};
struct ConfigMergeException : Error {
  using Error::Error;
};

/// Reads the values of a document of the configuration. `GetObject` returns copies, so callers can change them. An
/// empty value ("title:") reads as an empty text, list or document.
class ConfigData final : public IConfigNode {
 public:
  explicit ConfigData(std::shared_ptr<ConfigMap> map) : Map(std::move(map)) {}
  static std::shared_ptr<ConfigData> Create(std::shared_ptr<ConfigMap> map);

  std::shared_ptr<IConfigNode> Get(std::string_view key) override;  // returns the same object on each call
  std::string GetString(std::string_view key) override;
  ConfigValue GetEntries(std::string_view key) override;
  bool HasKey(std::string_view key) override { return Map->Contains(key); }
  std::shared_ptr<Described> GetObject(const ClassInfo& type) override;
  ConfigValue TryGetEntries(std::string_view key) override;
  std::vector<std::shared_ptr<IConfigNode>> GetNodes(std::string_view key) override;
  ConfigList GetList(std::string_view key) override;
  std::vector<std::string> Keys() override { return Map->Keys(); }
  /// Returns the document's own object, not a copy. With `shared`, `GetObject` returns the document's own object from
  /// now on, too.
  std::shared_ptr<Described> GetObjectShared(const ClassInfo& type, bool shared) override;
  void ReadInto(Described& object) override;
  void ReadField(std::string_view key, const FieldKind& kind, void* field) override;

  /// Joins mappings key by key, appends lists and replaces texts. Throws ConfigMergeException if a key has different
  /// kinds of values.
  void Merge(const ConfigData& other);
  std::string ToText() const;  // "key: value", one line for each entry

  const std::shared_ptr<ConfigMap> Map;
  static inline Injected<IYamlService> YamlService;

 private:
  const ConfigValue& Value(std::string_view key) const;  // throws ConfigKeyMissingException
  std::shared_ptr<Described> CachedObject(const ClassInfo& type);

  OrderedMap<const ClassInfo*, std::shared_ptr<Described>> objectCache;
  OrderedMap<std::string, std::shared_ptr<ConfigData>> nodeCache;
  bool isShared = false;
};

/// Copies a value or an object, including the objects that its fields refer to.
struct DeepCopy {
  static ConfigValue Copy(const ConfigValue& value);
  static std::shared_ptr<Described> Copy(const std::shared_ptr<Described>& object);
  // If false, objects are shared, not copied.
  static bool CanCreate(const ClassInfo& type) { return type.Make != nullptr; }
};

}  // namespace game
