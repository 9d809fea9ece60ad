#pragma once

#include "framework/event.h"

namespace platform {
class Text;
}

namespace game {

/// Sends a text to an entity that shows messages.
struct TextMessage : EcsEvent {
  std::string Text;
  std::uint8_t Flag = 1;
  FIELDS(EcsEvent, Text, Flag)

  void Init(std::string_view text) { Flag = 0, Text = text; }
  void InitFlagged(std::string_view text) { Flag = 1, Text = text; }
};

}  // namespace game
