#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "framework/framework.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/text/caption.h"
#include "ui/text/localization.h"

namespace platform {
class InputField;
class MeshInputField;
class Toggle;
}  // namespace platform

namespace game {

/// Builds the objects of screens and prefabs. A new child fills its parent until the child is placed. In a row or
/// column, the layout places it.
struct Ui {
  using Build = GameObject::Build;

  static Ref<RectTransform> Fill(GameObject& object);
  /// `anchor` is a point of the parent, from (0, 0) to (1, 1). `position` leads from there to the middle of the object.
  static Ref<RectTransform> Place(GameObject& object, Vector2 anchor, Vector2 position, Vector2 size);
  static void Span(GameObject& object, Vector2 low, Vector2 high);  // corners, as fractions of the parent
  static void Inset(GameObject& object, float left, float right);   // fills the parent except for these margins
  /// Adds an entity that exists while the object is active.
  static void OwnEntity(GameObject& object);

  static Ref<GameObject> Child(GameObject& parent, std::string_view name, const Build& build = {});
  static Ref<GameObject> Hidden(GameObject& parent, std::string_view name, const Build& build = {});  // inactive
  // Rows and columns share their space among their children, with gaps. If they have an image, they also get padding.
  static Ref<GameObject> Row(GameObject& parent, std::string_view name, const Build& build = {});
  static Ref<GameObject> Column(GameObject& parent, std::string_view name, const Build& build = {});
  /// Adds a child with these corners, as fractions of the parent.
  static GameObject& Area(GameObject& parent, std::string_view name, Vector2 low, Vector2 high);
  template <class T>
  static Ref<T> Add(GameObject& parent, std::string_view name, const std::function<void(T&)>& build = {}) {
    Ref<T> added;
    Child(parent, name, [&](GameObject& object) {
      added = object.AddComponent<T>();
      if (build) build(*added);
    });
    return added;
  }

  // Texts and pictures ignore the pointer. A label without a key gets its text from code.
  static Ref<Text> Label(GameObject& parent, std::string_view name, std::string_view key = {});
  /// Adds a small label in a quiet colour.
  static Ref<Text> Note(GameObject& parent, std::string_view name, std::string_view key = {});
  /// Adds the heading of a group or card.
  static Ref<Text> Heading(GameObject& parent, std::string_view name, std::string_view key = {});
  static Ref<Text> Title(GameObject& parent, std::string_view name,
                         std::string_view key = {});                   // for a screen or window
  static Ref<Text> Figure(GameObject& parent, std::string_view name);  // the large number of a screen
  static Ref<Text> HiddenLabel(GameObject& parent, std::string_view name, std::string_view key = {});
  static Ref<Image> Picture(GameObject& parent, std::string_view name);
  static Ref<SpriteByKeyImage> Icon(GameObject& parent, std::string_view name);

  // Controls show the text of the key. An input field shows this text only while it is empty.
  static Ref<Button> AddButton(GameObject& parent, std::string_view name, std::string_view key = {});
  static Ref<Toggle> Checkbox(GameObject& parent, std::string_view name, std::string_view key = {}, bool isOn = false);
  static Ref<InputField> Input(GameObject& parent, std::string_view name, std::string_view key = {}, int limit = 0);
  // Make an existing object a checkbox or an input field.
  static Ref<Toggle> MakeCheckbox(GameObject& object, std::string_view key = {}, bool isOn = false);
  static Ref<MeshInputField> MakeInput(GameObject& object, std::string_view key = {}, int limit = 0);
  static Ref<Button> MakeMain(const Ref<Button>& button);  // colours the main button of a screen; returns `button`
  /// Adds a button that calls a method.
  template <class T, class Method, class... Constants>
  static Ref<Button> Action(GameObject& parent, std::string_view name, std::string_view key, const Ref<T>& target,
                            Method method, Constants... constants) {
    Ref<Button> button = AddButton(parent, name, key);
    button->OnClick.Wire(target, method, constants...);
    return button;
  }

  static Ref<GameObject> Prefab(std::string_view name, const Build& build);
  /// Builds a prefab that has a T on its root object.
  template <class T>
  static Ref<T> Prefab(std::string_view name, const std::function<void(T&, GameObject&)>& build) {
    Ref<GameObject> prefab = Prefab(name, [&](GameObject& root) { build(*root.AddComponent<T>(), root); });
    Ref<T> found = prefab->template GetComponent<T>();
    if (!found) ThrowNameTaken(name);
    return found;
  }

 private:
  [[noreturn]] static void ThrowNameTaken(std::string_view prefab);
};

}  // namespace game
