#pragma once

#include <cstdint>

#include "platform/core/fields.h"

namespace platform {

inline std::uint32_t ShapeAssignments = 0;  // to any ShapeValue: while it stands still, no collider got another shape

/// A field that gives a collider its shape. It reads like its value, and tells the world that it was assigned.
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
  std::uint32_t Revision() const { return revision; }  // another number after every assignment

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
struct KindFor<ShapeValue<T>> : KindFor<T> {};  // its value stands first in memory

}  // namespace platform
