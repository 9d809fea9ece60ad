#pragma once

#include <limits>
#include <vector>

#include "platform/core/behaviour.h"

namespace platform {

/// Returns the component as one of its interfaces, or null. Remembers for each class where the interface is, which is
/// much faster than a cast.
template <class Interface>
Interface* InterfaceOf(Component& component) {
  constexpr std::ptrdiff_t unknown = std::numeric_limits<std::ptrdiff_t>::min(), none = unknown + 1;
  static std::vector<std::ptrdiff_t> places;  // offset of the interface for each class
  unsigned index = component.Class().Index;
  if (index >= places.size()) places.resize(ClassCount(), unknown);
  std::ptrdiff_t& place = places[index];
  char* start = reinterpret_cast<char*>(&component);
  if (place == unknown) {
    auto* found = dynamic_cast<Interface*>(&component);
    place = found ? reinterpret_cast<char*>(found) - start : none;
  }
  return place == none ? nullptr : reinterpret_cast<Interface*>(start + place);
}

/// Whether the component is enabled. Only behaviours can be disabled.
inline bool IsOn(Component& component) {
  auto* behaviour = InterfaceOf<Behaviour>(component);
  return behaviour ? behaviour->IsActiveAndEnabled() : SlotOf(&component)->Alive;
}

}  // namespace platform
