#pragma once

#include "ui/popups/dialog_popup.h"

namespace game {

/// Adds a closed window that asks something, with "No" and "Yes" below it.
Ref<DialogPopup> AddQuestion(GameObject& parent, std::string_view name, std::string_view key);

}  // namespace game
