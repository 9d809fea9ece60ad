#pragma once

#include "framework/needs/config.h"

namespace game {

/// Parses the first document of a YAML text. An empty text gives an empty mapping. `source` names the text in errors.
std::shared_ptr<ConfigMap> ParseYaml(std::string_view text, std::string_view source = {});
std::string WriteYaml(const ConfigValue& value);

std::size_t SizeOfValue(const ConfigValue& value);       // approximate bytes in memory
std::string_view KindOfValue(const ConfigValue& value);  // "a text", for messages

}  // namespace game
