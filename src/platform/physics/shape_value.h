#pragma once

#include <cstdint>

#include "platform/core/fields.h"

namespace platform {

// Counts assignments to all ShapeValues. If the number is the same as before, no collider has changed its shape.
inline std::uint32_t ShapeAssignments = 0;

/// A field that defines a collider's shape. It reads like a plain value, but counts assignments.
template <class T>
class ShapeValue : public T {
 public:
  explicit ShapeValue(const T& initial) : T(initial) {}
  ShapeValue(const ShapeValue& other) = default;
  ShapeValue& operator=(const ShapeValue& other) { return *this = static_cast<const T&>(other); }
  ShapeValue& operator=(const T& value) {
    T::operator=(value);
    revision = ++ShapeAssignments;
    return *this;
  }
  std::uint32_t Revision() const { return revision; }  // changes with every assignment

 private:
  std::uint32_t revision = 0;
};

template <>
class ShapeValue<float> {
 public:
  explicit ShapeValue(float initial) : value(initial) {}
  ShapeValue& operator=(float other) {
    value = other;
    ++ShapeAssignments;
    return *this;
  }
  operator float() const { return value; }

 private:
  float value;
};

template <class T>
struct KindFor<ShapeValue<T>> : KindFor<T> {};  // possible because the value is its first member

}  // namespace platform
