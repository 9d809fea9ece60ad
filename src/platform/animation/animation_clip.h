#pragma once

#include "platform/core/object.h"

namespace platform {

/// A recorded movement, known by its length. What the states of an animator do is written in their controller.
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
