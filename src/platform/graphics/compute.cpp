/*
 * Holds the contents of compute buffers as plain bytes and turns each dispatch into a log record
 * instead of running a kernel.
 */
#include "platform/graphics/compute.h"

#include <algorithm>

#include "platform/graphics/draw_log.h"

namespace platform {

REGISTER(ComputeShader);

ComputeBuffer::ComputeBuffer(int count, int stride, ComputeBufferType type) : count(count), stride(stride), type(type) {
  // Checked before the casts below, which would turn a negative number into a huge size. 3
  // elements of 16 bytes give 48 zero bytes.
  if (count < 1 || stride < 1) throw ArgumentRangeError("a compute buffer needs a count and a stride above 0");
  bytes.resize(static_cast<std::size_t>(count) * static_cast<std::size_t>(stride));
}

void ComputeBuffer::Write(std::span<const std::byte> data, std::size_t byteOffset) {
  // Subtracting avoids the overflow that offset + size could have, and the first test keeps the
  // difference from wrapping. With 48 bytes, 12 bytes at position 40 throw because 8 are left.
  if (byteOffset > bytes.size() || data.size() > bytes.size() - byteOffset) {
    throw ArgumentError("a compute buffer of " + std::to_string(bytes.size()) + " bytes cannot take " +
                        std::to_string(data.size()) + " bytes at position " + std::to_string(byteOffset));
  }
  std::copy(data.begin(), data.end(), bytes.begin() + static_cast<std::ptrdiff_t>(byteOffset));
}

void ComputeBuffer::CopyCount(const Ref<ComputeBuffer>& from, const Ref<ComputeBuffer>& to, int byteOffset) {
  const std::uint32_t appended = 0;
  // A negative offset becomes a huge one in the cast, so Write throws.
  to->Write(std::as_bytes(std::span(&appended, 1)), static_cast<std::size_t>(byteOffset));
}

int ComputeShader::FindKernel(std::string_view name) const {
  auto found = std::find(kernels.begin(), kernels.end(), name);
  if (found == kernels.end()) throw ArgumentError("compute shader " + Name() + " has no kernel " + std::string(name));
  return static_cast<int>(found - kernels.begin());
}

void ComputeShader::Dispatch(int kernel, int x, int y, int z) {
  // The record has no material, so the log keeps these values.
  DrawLog::Add({.Kind = DrawKind::Compute,
                .Label = At(kernels, kernel),
                .Points = {Vector3(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z))},
                .Values = values});
}

}  // namespace platform
