#pragma once

#include "ui/popups/dialog_popup.h"

namespace game {

/// Adds a closed window with a question, and the buttons "No" and "Yes".
Ref<DialogPopup> AddQuestion(GameObject& parent, std::string_view name, std::string_view key);

}  // namespace game
