/*
 * Gives tests the composed framework with a configuration and a document service that live in
 * memory. The fixture registers both, lets the framework compose itself and then takes the engine
 * from the registry. A test or derived fixture adds its documents and systems and calls Start
 * afterwards. Since the registry and the clocks are shared by the whole process, the fixture
 * resets them at its end.
 */
#pragma once

#include <gtest/gtest.h>

#include "framework/engine/composition.h"
#include "framework/entities/template_registry.h"
#include "framework/needs/config.h"

namespace game {

/// A document built in code: texts, nested documents and lists of documents.
struct HandMadeNode : IConfigNode {
  OrderedMap<std::string, std::string> Texts;
  OrderedMap<std::string, std::shared_ptr<HandMadeNode>> Nodes;
  OrderedMap<std::string, std::vector<std::shared_ptr<HandMadeNode>>> Lists;

  static std::shared_ptr<HandMadeNode> Of(std::initializer_list<std::pair<const std::string, std::string>> texts) {
    auto node = std::make_shared<HandMadeNode>();
    node->Texts = OrderedMap<std::string, std::string>(texts);
    return node;
  }

  std::shared_ptr<IConfigNode> Get(std::string_view key) override { return Nodes.At(key); }
  std::string GetString(std::string_view key) override { return Texts.At(key); }
  ConfigValue GetEntries(std::string_view key) override { return Texts.At(key); }
  // Looks at texts and nested documents; keys of Lists are not counted.
  bool HasKey(std::string_view key) override { return Texts.Contains(key) || Nodes.Contains(key); }
  std::shared_ptr<Described> GetObject(const ClassInfo& type) override { return GetObjectShared(type, false); }
  ConfigValue TryGetEntries(std::string_view key) override { return HasKey(key) ? GetEntries(key) : ConfigValue(); }
  std::vector<std::shared_ptr<IConfigNode>> GetNodes(std::string_view key) override {
    // Copies the pointers into a vector of the interface type; the documents themselves stay
    // shared.
    return {Lists.At(key).begin(), Lists.At(key).end()};
  }
  ConfigList GetList(std::string_view) override { return {}; }
  std::vector<std::string> Keys() override { return Texts.Keys(); }
  // Creates a new object at each call. The flag is ignored, so two calls never return the same
  // object.
  std::shared_ptr<Described> GetObjectShared(const ClassInfo& type, bool) override {
    std::shared_ptr<Described> object(type.Create());
    ReadInto(*object);
    return object;
  }
  void ReadInto(Described& object) override {
    // The key of a field is its name as changed by LowerFirstNaming, and its value is always read
    // from Texts.
    for (const FieldEntry& field : FieldsOf(object)) ReadField(LowerFirstNaming(field.Name), *field.Kind, field.Value);
  }
  void ReadField(std::string_view key, const FieldKind& kind, void* field) override {
    // A text that the field kind cannot read ends the test with that text as the message, instead
    // of leaving the field unset.
    if (!kind.ReadText(field, Texts.At(key))) throw FormatError(Texts.At(key));
  }
};

struct HandMadeConfig : IConfigProvider {
  OrderedMap<std::string, std::shared_ptr<HandMadeNode>> Documents;
  bool HasConfig(std::string_view path) override { return Documents.Contains(path); }
  std::shared_ptr<IConfigNode> GetConfig(std::string_view path) override { return Documents.At(path); }
  // Ignores the argument and returns the paths of all documents.
  std::vector<std::string> ListPaths(std::string_view) override { return Documents.Keys(); }
};

/// Stores the registered converters.
struct ConverterList : IYamlService {
  std::vector<std::shared_ptr<IYamlTypeConverter>> Converters;
  // Runs each converter that accepts T, in the order of registration and on the same value, so the
  // last one decides. If none accepts it, the result is an empty T, such as 0 for an int.
  template <class T>
  T Read(const ConfigValue& source) {
    T value{};
    for (auto& converter : Converters) {
      if (converter->Accepts(typeid(T))) converter->Read(source, &value);
    }
    return value;
  }

  std::shared_ptr<IConfigNode> Load(const std::string&) override { return nullptr; }
  std::shared_ptr<IConfigNode> Parse(std::string_view) override { return nullptr; }
  std::shared_ptr<Described> ConvertTo(IConfigNode& document, const ClassInfo& type) override {
    return document.GetObject(type);
  }
  std::shared_ptr<Described> FromText(std::string_view, const ClassInfo&) override { return nullptr; }
  std::string ToText(Described&) override { return {}; }
  void Save(Described&, const std::string&) override {}
  void RegisterTypeConverter(std::shared_ptr<IYamlTypeConverter> converter) override {
    Converters.push_back(std::move(converter));
  }
  void Read(const ConfigValue&, const FieldKind&, void*) override {}
};

/// Has the whole framework, as the start-up creates it, with a configuration built in code.
class FrameworkTest : public testing::Test {
 protected:
  ~FrameworkTest() override {
    ServiceRegistry::Reset();
    Clocks() = {};
  }
  // Not called by the fixture itself, so that systems can be registered before.
  void Start() { Injected<IEngineInternal>()->Start(); }

  // This and the next field must stay above engine, whose initialiser calls Compose and registers
  // them.
  std::shared_ptr<HandMadeConfig> config = std::make_shared<HandMadeConfig>();
  std::shared_ptr<ConverterList> documents = std::make_shared<ConverterList>();
  IEngineService& engine = (Compose(), *Injected<IEngineService>());
  IEngine& world = engine.GetEngine();

 private:
  void Compose() {
    // The registry shares this object with the test, so documents added to config later are seen
    // by the framework too.
    ServiceRegistry::Instance().Register<IConfigProvider>(config);
    ServiceRegistry::Instance().Register<IYamlService>(documents);
    FrameworkComposition::Compose();
  }
};

}  // namespace game
