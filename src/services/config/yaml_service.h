#pragma once

#include "framework/needs/config.h"
#include "services/boot/simple_load_step.h"

namespace game {

/// Thrown for invalid YAML and for values that do not fit the fields: "config.yml, line 3, column 7: ...".
struct YamlException : Error {
  using Error::Error;
};

/// Reads and writes YAML. The key maxSpeed sets the field MaxSpeed; an unknown key is an error. Fields are written with
/// a capital: MaxSpeed.
class YamlService final : public IYamlService {
 public:
  std::shared_ptr<IConfigNode> Load(const std::string& file) override;
  std::shared_ptr<IConfigNode> Parse(std::string_view text) override;
  std::shared_ptr<Described> ConvertTo(IConfigNode& document, const ClassInfo& type) override;
  std::shared_ptr<Described> FromText(std::string_view text, const ClassInfo& type) override;
  std::string ToText(Described& object) override;
  void Save(Described& object, const std::string& file) override;
  void RegisterTypeConverter(std::shared_ptr<IYamlTypeConverter> converter) override;
  void Read(const ConfigValue& source, const FieldKind& kind, void* value) override;

 private:
  std::vector<std::shared_ptr<IYamlTypeConverter>> converters;  // the latest one first, so that it takes precedence
};

std::string UpperFirstNaming(std::string_view name);

/// Registers the service.
class YamlServiceStep final : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override;
};

}  // namespace game
