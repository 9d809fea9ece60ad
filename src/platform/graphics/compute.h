#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "platform/core/object.h"
#include "platform/graphics/property_values.h"

namespace platform {

enum class ComputeBufferType { Default, Append, IndirectArguments };

/// Memory of the graphics card: `count` elements of `stride` bytes.
class ComputeBuffer final : public Object {
 public:
  ComputeBuffer(int count, int stride, ComputeBufferType type = ComputeBufferType::Default);
  int Count() const { return count; }
  int Stride() const { return stride; }
  ComputeBufferType Type() const { return type; }

  template <class T>
  void SetData(const std::vector<T>& elements) {
    Write(std::as_bytes(std::span(elements)), 0);
  }
  const std::vector<std::byte>& Bytes() const { return bytes; }
  void Release() { bytes.clear(); }

  /// Writes the number of elements appended to `from` into `to`. No shader runs here, so it is always 0.
  static void CopyCount(const Ref<ComputeBuffer>& from, const Ref<ComputeBuffer>& to, int byteOffset);

 private:
  void Write(std::span<const std::byte> data, std::size_t byteOffset);  // throws if the data does not fit
  int count, stride;
  ComputeBufferType type;
  std::vector<std::byte> bytes;
};

/// A program for calculations on the graphics card. It does not run; the DrawLog records each dispatch.
class ComputeShader final : public Object {
 public:
  explicit ComputeShader(std::vector<std::string> kernels) : kernels(std::move(kernels)) {}
  int FindKernel(std::string_view name) const;  // throws ArgumentError for an unknown name
  void SetBuffer(int kernel, PropertyId property, const Ref<ComputeBuffer>& value) { values.Set(property, value); }
  void SetTexture(int kernel, PropertyId property, const Ref<Texture>& value) { values.Set(property, value); }
  void SetVector(PropertyId property, const Vector4& value) { values.Set(property, value); }
  void Dispatch(int kernel, int x, int y, int z);

 private:
  std::vector<std::string> kernels;
  PropertyValues values;
};

}  // namespace platform
