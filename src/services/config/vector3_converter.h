#pragma once

#include "framework/needs/config.h"

namespace game {

/// Reads and writes vectors as "{x: 1, y: 0.5, z: 0}". All three numbers are required.
class Vector3YamlConverter final : public IYamlTypeConverter {
 public:
  bool Accepts(const std::type_info& type) const override { return type == typeid(Vector3); }
  void Read(const ConfigValue& source, void* value) override;
  ConfigValue Write(const void* value) override;
};

}  // namespace game
