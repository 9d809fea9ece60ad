#pragma once

#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// Shows a caption followed by a value.
class LocalizedArgLabel : public Behaviour {
 public:
  Ref<platform::Text> Text;
  LocalizedKey Key;
  FIELDS(Behaviour, Text, Key)

  void SetArgument(std::string_view argument);
};

}  // namespace game
