#pragma once

#include "framework/event.h"

namespace game {

/// Asks three questions at once; everybody who knows an answer adds it.
struct TriFlagQuery : EcsEvent {
  bool First = false, Second = false, Third = false;
  FIELDS(EcsEvent, First, Second, Third)
  void OrFirst(bool value) { First = First || value; }
  void OrSecond(bool value) { Second = Second || value; }
  void OrThird(bool value) { Third = Third || value; }
};

}  // namespace game
