/*
 * Replaces action names in braces within a label by the keys bound to them. LateUpdate hands new
 * label text to Fill, which calls KeysOf for each placeholder; KeysOf finds the binding and has
 * NameOfKey word its keys.
 */
#include "battle/hud/messages/own_keys_text.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/input/key_text.h"
#include "framework/injected.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {
namespace {

/// Returns the label on the player's keyboard, or the name of the key in the player's language.
std::string NameOfKey(KeyCode key) {
  if (std::string label = platform::Input::LabelOf(key); !label.empty()) return label;
  const std::string word = Localization::Get("key" + std::string(NameOf(key)));
  return word.empty() ? KeyText::ForKeyCode(key) : word;
}

std::string KeysOf(std::string action) {
  const bool isAll = action.ends_with('*');
  if (isAll) action.pop_back();
  // Actions whose names start with the slot group's name are queried by that group, the others by
  // their own name.
  const std::string query(action.starts_with(SlotActions::Group) ? SlotActions::Group : std::string_view(action));
  const auto binding = Injected<IInputService>()->FindBinding({{}, action}, {query});
  std::string names;
  for (const KeyCode key : binding ? binding->Keys : std::vector<KeyCode>()) {
    if (key == KeyCode::None) continue;
    names += (names.empty() ? "" : ", ") + NameOfKey(key);
    // Without the star the first key other than None is enough: None, W, E gives "W", and with the
    // star "W, E".
    if (!isAll) break;
  }
  return names.empty() ? "–" : names;
}

}  // namespace

std::string OwnKeysText::Fill(std::string_view text) {
  std::string filled;
  for (std::size_t from = text.find('{'); from != text.npos; from = text.find('{')) {
    const std::size_t to = text.find('}', from);
    // A brace that is never closed ends the search, and the rest of the text is appended
    // unchanged.
    if (to == text.npos) break;
    filled += text.substr(0, from);
    filled += KeysOf(std::string(text.substr(from + 1, to - from - 1)));
    text.remove_prefix(to + 1);
  }
  return filled += text;
}

void OwnKeysText::LateUpdate() {
  const Ref<Text> label = GetComponent<Text>();
  // Equal text means that nothing new was written since the last fill. The placeholders are gone
  // by then, so a changed key binding shows up only once the label gets a new text.
  if (label->Content() == shown) return;
  shown = Fill(label->Content());
  label->SetContent(shown);
}

}  // namespace game
