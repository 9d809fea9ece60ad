#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

struct ConfigKeyMissingException : Error {  // its text is the key
  using Error::Error;
};
struct ConfigValueTypeException : Error {
  using Error::Error;
};
struct ConfigMergeException : Error {
  using Error::Error;
};

/// One document of the configuration. What it hands out as objects are copies, so nobody can spoil another's settings.
/// An empty value ("title:") reads as an empty text, list or document.
class ConfigData final : public IConfigNode {
 public:
  explicit ConfigData(std::shared_ptr<ConfigMap> map) : Map(std::move(map)) {}
  static std::shared_ptr<ConfigData> Create(std::shared_ptr<ConfigMap> map);

  std::shared_ptr<IConfigNode> Get(std::string_view key) override;  // the same document for each call
  std::string GetString(std::string_view key) override;
  ConfigValue GetEntries(std::string_view key) override;
  bool HasKey(std::string_view key) override { return Map->Contains(key); }
  std::shared_ptr<Described> GetObject(const ClassInfo& type) override;
  ConfigValue TryGetEntries(std::string_view key) override;
  std::vector<std::shared_ptr<IConfigNode>> GetNodes(std::string_view key) override;
  ConfigList GetList(std::string_view key) override;
  std::vector<std::string> Keys() override { return Map->Keys(); }
  /// The document's own object, not a copy; `shared` makes everybody get it from now on.
  std::shared_ptr<Described> GetObjectShared(const ClassInfo& type, bool shared) override;
  void ReadInto(Described& object) override;
  void ReadField(std::string_view key, const FieldKind& kind, void* field) override;

  /// Mappings are joined key by key, lists appended, texts replaced. Two kinds of value under one key:
  /// ConfigMergeException.
  void Merge(const ConfigData& other);
  std::string ToText() const;  // "key: value", one line for each entry

  const std::shared_ptr<ConfigMap> Map;
  static inline Injected<IYamlService> YamlService;

 private:
  const ConfigValue& Value(std::string_view key) const;  // ConfigKeyMissingException
  std::shared_ptr<Described> CachedObject(const ClassInfo& type);

  OrderedMap<const ClassInfo*, std::shared_ptr<Described>> objectCache;
  OrderedMap<std::string, std::shared_ptr<ConfigData>> nodeCache;
  bool isShared = false;
};

/// Copies an object with everything in it, down to the objects behind its pointers.
struct DeepCopy {
  static ConfigValue Copy(const ConfigValue& value);
  static std::shared_ptr<Described> Copy(const std::shared_ptr<Described>& object);
  static bool CanCreate(const ClassInfo& type) { return type.Make != nullptr; }  // others are shared, not copied
};

}  // namespace game
