#pragma once

#include "ui/building/ui_tree.h"

namespace platform {
class Animator;
class Controller;
}  // namespace platform

namespace game {

class AmountLabel;
class OptionListModel;

/// What the screens of items are built of, beside the words of Ui.
struct ItemUi {
  static constexpr float SideWidth = 400;  // of the panels beside the vehicle

  static Ref<AmountLabel> Price(GameObject& parent, std::string_view name, bool isSecondary, bool isOnMain = false);
  static Ref<AmountLabel> AddPrice(const Ref<Button>& button, bool isSecondary);  // behind its words

  /// Panels below each other at the left or right edge of a screen, below its tabs.
  static Ref<GameObject> Side(GameObject& screen, std::string_view name, bool isRight);
  static void MakePanel(GameObject& object);  // its lines have their own heights
  static Ref<GameObject> Line(GameObject& panel, std::string_view name, const Ui::Build& build = {});
  static Ref<Text> Caption(GameObject& line, std::string_view name, std::string_view key = {});  // all are as wide
  static void SetHeight(GameObject& part, float height);                                         // in a column

  /// A column in the middle of the popup, as high as its parts.
  static GameObject& DialogBody(GameObject& popup, std::string_view name = "Body");
  static Ref<OptionListModel> List(GameObject& object, const Ref<GameObject>& rowContent);  // makes it a scrolling one
  static Ref<Button> BackButton(GameObject& parent);  // does what the menu's back action does

  /// Clips that show a child of the animator's object while a flag is set.
  static Controller SwitchClips(std::string_view flag, std::string_view child);
  static void AddSwitch(Controller& clips, std::string_view flag, std::string_view child);

  static std::vector<Ref<Animator>> Background();  // what rests behind a popup of the menu

  static void SetCapitals(const Ref<Text>& label, std::string_view text) {
    label->SetContent(ToUpper(text, Culture::Current()));
  }
  /// Hulls and modules have large pictures with a margin, all others small ones.
  static void SizePicture(const Ref<Component>& picture, int category);
};

}  // namespace game
