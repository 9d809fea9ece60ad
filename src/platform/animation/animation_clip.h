#pragma once

#include "platform/core/object.h"

namespace platform {

/// A clip consists only of its length. Controllers define what the states of an animator change.
class AnimationClip : public Object {
 public:
  AnimationClip() = default;
  explicit AnimationClip(std::string name, float length = 0, bool loop = false) : Length(length), Loop(loop) {
    SetName(std::move(name));
  }

  float Length = 0;  // seconds
  bool Loop = false;
  FIELDS(Object, Length, Loop)
};

}  // namespace platform
