#pragma once

// Interfaces of the configuration that the framework needs. The application's services implement them.

#include <variant>

#include "framework/framework.h"

namespace game {

struct ConfigValue;
using ConfigList = std::vector<ConfigValue>;
using ConfigMap = OrderedMap<std::string, ConfigValue>;

/// A raw value of a document: nothing, a text, a list or a mapping. Lists and mappings are shared, never copied.
struct ConfigValue
    : std::variant<std::monostate, std::string, std::shared_ptr<ConfigList>, std::shared_ptr<ConfigMap>> {
  using variant::variant;
  const std::string* Text() const { return std::get_if<std::string>(this); }
  ConfigList* List() const { return Shared<ConfigList>(); }
  ConfigMap* Map() const { return Shared<ConfigMap>(); }

 private:
  template <class T>
  T* Shared() const {
    auto* found = std::get_if<std::shared_ptr<T>>(this);
    return found ? found->get() : nullptr;
  }
};

/// A configuration document: one mapping.
class IConfigNode {
 public:
  virtual ~IConfigNode() = default;
  virtual std::shared_ptr<IConfigNode> Get(std::string_view key) = 0;  // a nested mapping, as a document
  virtual std::string GetString(std::string_view key) = 0;
  virtual ConfigValue GetEntries(std::string_view key) = 0;  // the raw value
  virtual bool HasKey(std::string_view key) = 0;
  virtual std::shared_ptr<Described> GetObject(const ClassInfo& type) = 0;  // a copy; the class must be registered
  virtual ConfigValue TryGetEntries(std::string_view key) = 0;              // empty if the key is missing
  virtual std::vector<std::shared_ptr<IConfigNode>> GetNodes(std::string_view key) = 0;  // a list of mappings
  virtual ConfigList GetList(std::string_view key) = 0;
  virtual std::vector<std::string> Keys() = 0;
  virtual std::shared_ptr<Described> GetObjectShared(const ClassInfo& type, bool shared) = 0;

  /// Reads the whole document into an object that exists; a key that names no field is an error.
  virtual void ReadInto(Described& object) = 0;
  /// Reads the value below a key into one field; a value that does not fit is an error.
  virtual void ReadField(std::string_view key, const FieldKind& kind, void* field) = 0;

  template <class T>
  T GetValue(std::string_view key) {
    T value{};
    ReadField(key, KindOf<T>, &value);
    return value;
  }
  template <class T>
  std::vector<T> GetListOf(std::string_view key) {
    return GetValue<std::vector<T>>(key);
  }
  template <class T>
  std::shared_ptr<T> GetObjectOf() {  // a copy; the class need not be registered
    MakerLine<T>();
    return std::dynamic_pointer_cast<T>(GetObject(ClassOf<T>()));
  }
};

/// The configuration tree.
class IConfigProvider {
 public:
  virtual ~IConfigProvider() = default;
  virtual bool HasConfig(std::string_view path) = 0;
  virtual std::shared_ptr<IConfigNode> GetConfig(std::string_view path) = 0;  // throws ConfigNotFoundException
  // "a/b/*" finds the folders below a/b that have no subfolders.
  virtual std::vector<std::string> ListPaths(std::string_view pattern) = 0;
};

/// Reads and writes fields of one C++ type in documents.
class IYamlTypeConverter {
 public:
  virtual ~IYamlTypeConverter() = default;
  virtual bool Accepts(const std::type_info& type) const = 0;  // `type` is a FieldKind::Type
  virtual void Read(const ConfigValue& source, void* value) = 0;
  virtual ConfigValue Write(const void* value) = 0;
};

/// Converts YAML text to documents and objects, and back. The classes of the objects must be registered.
class IYamlService {
 public:
  virtual ~IYamlService() = default;
  virtual std::shared_ptr<IConfigNode> Load(const std::string& file) = 0;
  virtual std::shared_ptr<IConfigNode> Parse(std::string_view text) = 0;
  virtual std::shared_ptr<Described> ConvertTo(IConfigNode& document, const ClassInfo& type) = 0;
  virtual std::shared_ptr<Described> FromText(std::string_view text, const ClassInfo& type) = 0;
  virtual std::string ToText(Described& object) = 0;
  virtual void Save(Described& object, const std::string& file) = 0;
  // The latest converter is asked first.
  virtual void RegisterTypeConverter(std::shared_ptr<IYamlTypeConverter> converter) = 0;
  /// Reads a value of any kind. Throws for unknown keys and for values that do not fit.
  virtual void Read(const ConfigValue& source, const FieldKind& kind, void* value) = 0;
};

/// Returns the key of a field in documents: "maxSpeed" for "MaxSpeed".
std::string LowerFirstNaming(std::string_view name);

}  // namespace game
