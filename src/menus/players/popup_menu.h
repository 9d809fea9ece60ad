#pragma once

#include "framework/framework.h"

namespace platform {
class Button;
}

namespace game {

/// The looks of a menu that opens at the pointer: a framed column of entries, each with an icon.
struct PopupMenu {
  static constexpr float Width = 312, EntryHeight = 56;

  static void Make(GameObject& object);
  static void Fit(const Component& menu);  // the panel around it, once it has its entries
  static Ref<Button> AddEntry(GameObject& menu, std::string_view name, std::string_view key, std::string_view icon);
  static Ref<GameObject> AddNote(GameObject& menu, std::string_view name, std::string_view key);  // in place of one
};

}  // namespace game
