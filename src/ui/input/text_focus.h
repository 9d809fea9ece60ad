#pragma once

namespace game {

struct TextFocus {
  static bool IsEditingText();  // keys belong to an input field
};

}  // namespace game
