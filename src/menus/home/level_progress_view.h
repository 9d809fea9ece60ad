#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class FillBar;

/// Shows the user's points, and the points needed for the next level.
class ProgressTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Shows the level of the user.
class LevelTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Shows the user's progress within the current level.
class ProgressFillView : public Behaviour, public IComponent {
 public:
  Ref<FillBar> Bar;
  FIELDS(Behaviour, Bar)

  void SetFill(float value);
};

}  // namespace game
