#pragma once

#include "framework/framework.h"

namespace game {

/// A view as long as its rows, up to a limit. What is longer scrolls.
class GrowingScroll : public Behaviour {
 public:
  float MostLength = 0;
  FIELDS(Behaviour, MostLength)

  // Each gives what takes the rows.
  static GameObject& BuildRows(GameObject& object);  // the view keeps its size
  static GameObject& BuildColumn(GameObject& object, float mostHeight);
  static GameObject& BuildLine(GameObject& object, float mostWidth);

  void LateUpdate() override;
};

}  // namespace game
