/*
 * Converts between a Vector3 and a mapping of three number texts. Read fills a local vector and
 * assigns it last, so a failure leaves the target unchanged.
 */
#include "services/config/vector3_converter.h"

#include "services/config/yaml_service.h"

namespace game {

void Vector3YamlConverter::Read(const ConfigValue& source, void* value) {
  ConfigMap* map = source.Map();
  if (!map || map->size() != 3) throw YamlException("a vector must have the form {x: 1, y: 2, z: 3}");
  Vector3 vector;
  for (auto& [key, entry] : *map) {
    float number = 0;
    // Text() gives null for a list, a mapping or a missing value, so these are refused before
    // parsing.
    if (!entry.Text() || !TryParseFloat(*entry.Text(), number))
      throw YamlException(key + " of a vector is not a number");
    if (key == "x") vector.X = number;
    if (key == "y") vector.Y = number;
    if (key == "z") vector.Z = number;
  }
  *static_cast<Vector3*>(value) = vector;
}

ConfigValue Vector3YamlConverter::Write(const void* value) {
  auto& vector = *static_cast<const Vector3*>(value);
  return std::make_shared<ConfigMap>(
      ConfigMap{{"x", FormatNumber(vector.X)}, {"y", FormatNumber(vector.Y)}, {"z", FormatNumber(vector.Z)}});
}

}  // namespace game
