#pragma once

#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/matrix.h"
#include "platform/core/ref.h"

namespace platform {

class Texture;
class ComputeBuffer;

/// A shader property, by name or number. Numbers start at 1 and are constant while the process runs.
struct PropertyId {
  int Id;
  constexpr PropertyId(int id) : Id(id) {}
  PropertyId(std::string_view name);
  PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
  PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
  std::string_view Name() const;
  constexpr bool operator==(const PropertyId&) const = default;
};

/// The value of a shader property. Colours are stored as vectors, integers as numbers.
class PropertyValue {
 public:
  template <class T>
    requires std::is_arithmetic_v<T>
  PropertyValue(T number) : value(static_cast<double>(number)) {}
  PropertyValue(const Vector4& vector) : value(vector) {}
  PropertyValue(const platform::Color& color) : value(Vector4(color)) {}
  PropertyValue(const Matrix4x4& matrix) : value(matrix) {}
  PropertyValue(const Ref<platform::Texture>& texture) : value(texture) {}
  PropertyValue(const Ref<ComputeBuffer>& buffer) : value(buffer) {}

  template <class T>
  T As() const {  // zero or null if the value has another type
    auto* found = std::get_if<T>(&value);
    return found ? *found : T();
  }

 private:
  std::variant<double, Vector4, Matrix4x4, Ref<platform::Texture>, Ref<ComputeBuffer>> value;
};

/// Values of shader properties: of a material, global ones, or copies in a draw record.
class PropertyValues {
 public:
  void Set(PropertyId property, PropertyValue value);
  const PropertyValue* Find(PropertyId property) const;  // null if it was never set
  bool Contains(PropertyId property) const { return Find(property) != nullptr; }

  float GetFloat(PropertyId property) const { return static_cast<float>(Get<double>(property)); }
  int GetInt(PropertyId property) const;
  platform::Color GetColor(PropertyId property) const { return Get<Vector4>(property); }
  Vector4 GetVector(PropertyId property) const { return Get<Vector4>(property); }
  Matrix4x4 GetMatrix(PropertyId property) const { return Get<Matrix4x4>(property); }
  Ref<Texture> GetTexture(PropertyId property) const { return Get<Ref<Texture>>(property); }
  Ref<ComputeBuffer> GetBuffer(PropertyId property) const { return Get<Ref<ComputeBuffer>>(property); }

 private:
  template <class T>
  T Get(PropertyId property) const {
    auto* found = Find(property);
    return found ? found->As<T>() : T();
  }
  std::vector<std::pair<int, PropertyValue>> values;  // sorted by number
};

}  // namespace platform
