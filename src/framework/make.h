#pragma once

#include <functional>
#include <memory>

namespace game {

/// Creates a component or event and fills its fields: `Make<PointsComponent>([](auto& points) { points.Value = 1200;
/// })`.
template <class T>
std::shared_ptr<T> Make(const std::function<void(T&)>& fill = {}) {
  auto made = std::make_shared<T>();
  if (fill) fill(*made);
  return made;
}

}  // namespace game
