/*
 * Defines colours as four floats for arithmetic and as four bytes. The float form converts
 * implicitly to and from Vector4, which also does its comparisons. Widening bytes to floats is
 * implicit, but narrowing must be written out because it loses range and precision.
 */
#pragma once

#include "platform/core/vector.h"

namespace platform {

/// A colour of four floats, which are not clamped.
struct Color {
  float R = 0, G = 0, B = 0, A = 0;
  RECORD(R, G, B, A)

  constexpr Color() = default;
  // Alpha is 1 when left out, whereas a default-constructed colour has alpha 0 and equals Clear.
  constexpr Color(float r, float g, float b, float a = 1) : R(r), G(g), B(b), A(a) {}
  constexpr Color(const Vector4& v) : R(v.X), G(v.Y), B(v.Z), A(v.W) {}
  constexpr operator Vector4() const { return {R, G, B, A}; }

  static const Color White, Black, Clear, Gray, Red, Green, Blue, Yellow, Cyan, Magenta;

  friend constexpr Color operator+(const Color& a, const Color& b) {
    return {a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A};
  }
  friend constexpr Color operator-(const Color& a, const Color& b) {
    return {a.R - b.R, a.G - b.G, a.B - b.B, a.A - b.A};
  }
  friend constexpr Color operator*(const Color& a, const Color& b) {
    return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A};
  }
  // Scales alpha as well: White * 0.5f is (0.5, 0.5, 0.5, 0.5). Set A afterwards to keep a colour
  // opaque.
  friend constexpr Color operator*(const Color& a, float f) { return {a.R * f, a.G * f, a.B * f, a.A * f}; }
  friend constexpr Color operator*(float f, const Color& a) { return a * f; }
  friend constexpr Color operator/(const Color& a, float f) { return {a.R / f, a.G / f, a.B / f, a.A / f}; }
  friend constexpr bool operator==(const Color& a, const Color& b) { return Vector4(a) == Vector4(b); }
  constexpr bool Equals(const Color& b) const { return Vector4(*this).Equals(b); }

  // Values of t outside 0 to 1 give an end colour, so t = 1.5 returns about b. The channels of a
  // and b may themselves exceed 1.
  static constexpr Color Lerp(const Color& a, const Color& b, float t) { return a + (b - a) * Mathf::Clamp01(t); }
  static Color HSVToRGB(float h, float s, float v, bool hdr = true);  // each from 0 to 1; v may exceed 1 with hdr

  std::string ToText(std::string_view format = "F3") const;  // "RGBA(1.000, 0.500, 0.000, 1.000)"
};

/// A colour in four bytes.
struct Color32 {
  std::uint8_t R = 0, G = 0, B = 0, A = 0;
  RECORD(R, G, B, A)

  constexpr Color32() = default;
  constexpr Color32(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255) : R(r), G(g), B(b), A(a) {}
  explicit Color32(const Color& color);  // clamps, and rounds halves to even
  // Divides by 255, not 256, so that 255 becomes exactly 1. Converting back restores the byte: 128
  // becomes about 0.502, and 0.502 * 255 rounds to 128.
  constexpr operator Color() const { return {R / 255.0f, G / 255.0f, B / 255.0f, A / 255.0f}; }

  constexpr bool operator==(const Color32&) const = default;
};

struct ColorUtility {
  static std::string ToHtmlStringRGB(const Color& color);  // "FF8000"
  // Returns false and (0, 0, 0, 0) for other texts.
  static bool TryParseHtmlString(std::string_view text, Color& color);
};

// Defined after the class, because a constexpr member of type Color needs the complete type.
// Yellow is not (1, 1, 0): its channels are 255, 235 and 4 divided by 255.
inline constexpr Color Color::White{1, 1, 1}, Color::Black{0, 0, 0}, Color::Clear{0, 0, 0, 0},
    Color::Gray{0.5f, 0.5f, 0.5f}, Color::Red{1, 0, 0}, Color::Green{0, 1, 0}, Color::Blue{0, 0, 1},
    Color::Yellow{1, 0.92156863f, 0.015686275f}, Color::Cyan{0, 1, 1}, Color::Magenta{1, 0, 1};

template <>
struct KindFor<Color> : ValueKind<Color> {};
template <>
struct KindFor<Color32> : ValueKind<Color32> {};

}  // namespace platform
