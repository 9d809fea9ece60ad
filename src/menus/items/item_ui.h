#pragma once

#include "ui/core/ui_tree.h"

namespace platform {
class Animator;
class Controller;
class Image;
}  // namespace platform

namespace game {

class AmountLabel;
class OptionListModel;
class SpriteByKeyImage;

/// What the screens of items are built of, beside the words of Ui.
struct ItemUi {
  static Ref<SpriteByKeyImage> Icon(GameObject& parent, std::string_view name);  // the pointer passes through it
  static Ref<Image> Shape(GameObject& parent, std::string_view name);            // likewise
  static Ref<AmountLabel> Price(GameObject& parent, std::string_view name, bool isSecondary);
  static Ref<Animator> MakePopup(GameObject& object);  // inactive, covering its parent; the clips are still to be set

  static GameObject& PopupBody(GameObject& popup);                                          // a column in its middle
  static Ref<OptionListModel> List(GameObject& object, const Ref<GameObject>& rowContent);  // makes it a scrolling one
  static Ref<Button> BackButton(GameObject& parent);               // does what the menu's back action does
  static void Span(GameObject& object, Vector2 from, Vector2 to);  // corners in fractions of its parent

  /// Clips that show a child of the animator's object while a flag is set.
  static Controller SwitchClips(std::string_view flag, std::string_view child);
  static void AddSwitch(Controller& clips, std::string_view flag, std::string_view child);

  /// A button that calls a method.
  template <class T, class Method, class... Constants>
  static Ref<Button> Action(GameObject& parent, std::string_view name, std::string_view key, const Ref<T>& target,
                            Method method, Constants... constants) {
    Ref<Button> button = Ui::AddButton(parent, name, key);
    button->OnClick.Wire(target, method, constants...);
    return button;
  }

  static void Show(const Ref<Component>& part, bool isShown) { part->GetGameObject()->SetActive(isShown); }
  static void SetCapitals(const Ref<Text>& label, std::string_view text) {
    label->SetContent(ToUpper(text, Culture::Current()));
  }
  /// Hulls and modules have large pictures with a margin, all others small ones.
  static void SizePicture(const Ref<Component>& picture, int category);
};

}  // namespace game
