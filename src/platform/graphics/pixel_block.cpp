/*
 * Stores the pixels of a picture and converts them to and from colours and raw bytes. The
 * constructor fills one of two vectors, chosen by the format, and the methods tell the cases apart
 * by which vector is empty. Setters of byte formats overwrite channels that the format lacks with
 * 255, so getters need no special cases. BC6H and BC7 are held uncompressed, like the other
 * formats.
 */
#include "platform/graphics/pixel_block.h"

#include <cstring>

#include "platform/core/errors.h"

namespace platform {
namespace {

bool KeepsFloats(TextureFormat format) { return format == TextureFormat::RGBAHalf || format == TextureFormat::BC6H; }

/// The order in which a raw pixel stores (r, g, b, a).
struct ByteOrder {
  int Count;
  // Places[i] is the channel in the raw byte i, with 0 to 3 for r, g, b, a. ARGB32 has 3 first
  // because alpha leads.
  int Places[4];
};
ByteOrder OrderOf(TextureFormat format) {
  switch (format) {
    case TextureFormat::Alpha8:
      return {1, {3}};
    case TextureFormat::RGB24:
      return {3, {0, 1, 2}};
    case TextureFormat::ARGB32:
      return {4, {3, 0, 1, 2}};
    case TextureFormat::BGRA32:
      return {4, {2, 1, 0, 3}};
    default:
      return {4, {0, 1, 2, 3}};
  }
}

Color32 InFormat(TextureFormat format, Color32 color) {
  if (format == TextureFormat::Alpha8) return {255, 255, 255, color.A};
  if (format == TextureFormat::RGB24) color.A = 255;
  return color;
}

// Setters call this before they write, so a picture keeps its pixels if it throws.
void RequireEnough(std::size_t given, std::size_t needed) {
  if (given < needed) {
    throw ArgumentError("a picture needs " + std::to_string(needed) + " values, not " + std::to_string(given));
  }
}

}  // namespace

PixelBlock::PixelBlock(std::size_t count, TextureFormat format) : format(format) {
  if (KeepsFloats(format)) {
    floats.resize(count, Color::White);
  } else {
    bytes.resize(count, Color32(255, 255, 255));
  }
}

Color PixelBlock::Get(std::size_t index) const { return floats.empty() ? Color(bytes[index]) : floats[index]; }

void PixelBlock::Set(std::size_t index, const Color& color) {
  if (floats.empty()) {
    bytes[index] = InFormat(format, Color32(color));
  } else {
    floats[index] = color;
  }
}

std::vector<Color> PixelBlock::Colors() const {
  return floats.empty() ? std::vector<Color>(bytes.begin(), bytes.end()) : floats;
}

void PixelBlock::SetColors(std::span<const Color> colors) {
  RequireEnough(colors.size(), Count());
  for (std::size_t i = 0; i < Count(); ++i) Set(i, colors[i]);
}

std::vector<Color32> PixelBlock::Colors32() const {
  if (floats.empty()) return bytes;
  std::vector<Color32> colors;
  for (const Color& color : floats) colors.emplace_back(color);
  return colors;
}

void PixelBlock::SetColors32(std::span<const Color32> colors) {
  RequireEnough(colors.size(), Count());
  // One of the two vectors is empty, so only one of these loops does anything.
  for (std::size_t i = 0; i < floats.size(); ++i) floats[i] = colors[i];
  for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = InFormat(format, colors[i]);
}

std::vector<std::uint8_t> PixelBlock::Raw() const {
  if (!floats.empty()) {
    // Copies the floats as they lie in memory, without clamping or rounding.
    std::vector<std::uint8_t> raw(floats.size() * sizeof(Color));
    std::memcpy(raw.data(), floats.data(), raw.size());
    return raw;
  }
  ByteOrder order = OrderOf(format);
  std::vector<std::uint8_t> raw;
  raw.reserve(bytes.size() * static_cast<std::size_t>(order.Count));
  for (const Color32& color : bytes) {
    const std::uint8_t channels[] = {color.R, color.G, color.B, color.A};
    // A BGRA32 pixel with r, g, b, a of 10, 20, 30, 40 is written as 30, 20, 10, 40.
    for (int i = 0; i < order.Count; ++i) raw.push_back(channels[order.Places[i]]);
  }
  return raw;
}

void PixelBlock::SetRaw(std::span<const std::uint8_t> data) {
  if (!floats.empty()) {
    RequireEnough(data.size(), floats.size() * sizeof(Color));
    std::memcpy(floats.data(), data.data(), floats.size() * sizeof(Color));
    return;
  }
  ByteOrder order = OrderOf(format);
  RequireEnough(data.size(), bytes.size() * static_cast<std::size_t>(order.Count));
  for (std::size_t pixel = 0, next = 0; pixel < bytes.size(); ++pixel) {
    // Channels that the format lacks stay at 255: an Alpha8 byte of 40 becomes 255, 255, 255, 40.
    std::uint8_t channels[] = {255, 255, 255, 255};
    for (int i = 0; i < order.Count; ++i) channels[order.Places[i]] = data[next++];
    bytes[pixel] = {channels[0], channels[1], channels[2], channels[3]};
  }
}

}  // namespace platform
