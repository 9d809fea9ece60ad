#pragma once

#include "framework/framework.h"

namespace game {

/// Makes a scroll view as long as its rows, up to `MostLength`.
class GrowingScroll : public Behaviour {
 public:
  float MostLength = 0;
  FIELDS(Behaviour, MostLength)

  // Each function returns the object to which rows are added.
  static GameObject& BuildRows(GameObject& object);  // a view of constant size
  static GameObject& BuildColumn(GameObject& object, float mostHeight);
  static GameObject& BuildLine(GameObject& object, float mostWidth);

  void LateUpdate() override;
};

}  // namespace game
