#pragma once

#include "framework/framework.h"

namespace platform {
class Button;
}

namespace game {

/// Builds menus that open at the pointer: a framed column of entries, each with an icon.
struct PopupMenu {
  static constexpr float Width = 312, EntryHeight = 56;

  static void Make(GameObject& object);
  static void Fit(const Component& menu);  // fits the panel's height to the visible entries
  static Ref<Button> AddEntry(GameObject& menu, std::string_view name, std::string_view key, std::string_view icon);
  // Adds a text in place of an entry.
  static Ref<GameObject> AddNote(GameObject& menu, std::string_view name, std::string_view key);
};

}  // namespace game
