#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Caches the text component of its object.
class CachedTextView : public Behaviour {
 public:
  const Ref<platform::Text>& Label();
  std::string Text();
  void SetText(std::string value);
  FIELDS(Behaviour)

 private:
  Ref<platform::Text> label;
};

}  // namespace game
