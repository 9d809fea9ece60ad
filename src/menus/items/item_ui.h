#pragma once

#include "ui/building/ui_tree.h"

namespace platform {
class Animator;
class Controller;
}  // namespace platform

namespace game {

class AmountLabel;
class OptionListModel;

/// Building blocks for screens with items, in addition to those of Ui.
struct ItemUi {
  static constexpr float SideWidth = 400;  // of the panels next to the vehicle

  static Ref<AmountLabel> Price(GameObject& parent, std::string_view name, bool isSecondary, bool isOnMain = false);
  // Adds the price after the button's text.
  static Ref<AmountLabel> AddPrice(const Ref<Button>& button, bool isSecondary);

  /// Adds a column for panels at the left or right edge of a screen, below the tabs.
  static Ref<GameObject> Side(GameObject& screen, std::string_view name, bool isRight);
  static void MakePanel(GameObject& object);  // lines in the panel keep their own height
  static Ref<GameObject> Line(GameObject& panel, std::string_view name, const Ui::Build& build = {});
  // Adds a caption. All captions have the same width.
  static Ref<Text> Caption(GameObject& line, std::string_view name, std::string_view key = {});
  // Sets the height of a child of a column.
  static void SetHeight(GameObject& part, float height);

  /// Adds a column in the middle of the popup, as high as its children.
  static GameObject& DialogBody(GameObject& popup, std::string_view name = "Body");
  // Makes the object a scrolling list.
  static Ref<OptionListModel> List(GameObject& object, const Ref<GameObject>& rowContent);
  static Ref<Button> BackButton(GameObject& parent);  // runs the menu's back action
  /// Adds a hidden turning sign at the right edge. It says that the server has not answered yet.
  static Ref<GameObject> WaitingSign(GameObject& control);

  /// Returns clips that show a child of the animator's object while a flag is set.
  static Controller SwitchClips(std::string_view flag, std::string_view child);
  static void AddSwitch(Controller& clips, std::string_view flag, std::string_view child);

  static std::vector<Ref<Animator>> Background();  // animators that pause while a popup is open

  static void SetCapitals(const Ref<Text>& label, std::string_view text) {
    label->SetContent(ToUpper(text, Culture::Current()));
  }
  static Ref<Sprite> Plain(const Color& color);  // a picture in a single colour
  /// Hulls and modules have large pictures with a margin, other items have small pictures.
  static void SizePicture(const Ref<Component>& picture, int category);
};

}  // namespace game
