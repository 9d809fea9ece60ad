#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "framework/framework.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace platform {
class InputField;
class MeshInputField;
class Toggle;
}  // namespace platform

namespace game {

/// Shows the text of its key in the label on its object.
class Caption : public Behaviour {
 public:
  LocalizedKey Key;
  FIELDS(Behaviour, Key)
  void Awake() override;
};

/// The words in which screens and prefabs of the user interface are built. A new child is as large as its parent until
/// it is placed, or stands in a row or column.
struct Ui {
  using Build = GameObject::Build;

  static Ref<RectTransform> Fill(GameObject& object);
  /// The anchor is a point of the parent, (0, 0) to (1, 1); the position leads from there to the object's middle.
  static Ref<RectTransform> Place(GameObject& object, Vector2 anchor, Vector2 position, Vector2 size);
  static void Span(GameObject& object, Vector2 low, Vector2 high);  // corners, in fractions of the parent
  static void Inset(GameObject& object, float left, float right);   // of a child that is as large as its parent
  static void OwnEntity(GameObject& object);                        // which lives while the object is active

  static Ref<GameObject> Child(GameObject& parent, std::string_view name, const Build& build = {});
  static Ref<GameObject> Hidden(GameObject& parent, std::string_view name, const Build& build = {});  // inactive
  // Their children share the room, with gaps between them. One with a surface keeps them away from its edge.
  static Ref<GameObject> Row(GameObject& parent, std::string_view name, const Build& build = {});
  static Ref<GameObject> Column(GameObject& parent, std::string_view name, const Build& build = {});
  static GameObject& Area(GameObject& parent, std::string_view name, Vector2 low, Vector2 high);  // a child that spans
  template <class T>
  static Ref<T> Add(GameObject& parent, std::string_view name, const std::function<void(T&)>& build = {}) {
    Ref<T> added;
    Child(parent, name, [&](GameObject& object) {
      added = object.AddComponent<T>();
      if (build) build(*added);
    });
    return added;
  }

  // The pointer passes through these. A label without a key gets its text from the code.
  static Ref<Text> Label(GameObject& parent, std::string_view name, std::string_view key = {});
  static Ref<Text> Note(GameObject& parent, std::string_view name, std::string_view key = {});     // small and quiet
  static Ref<Text> Heading(GameObject& parent, std::string_view name, std::string_view key = {});  // of a group or card
  static Ref<Text> Title(GameObject& parent, std::string_view name,
                         std::string_view key = {});                   // of a screen or window
  static Ref<Text> Figure(GameObject& parent, std::string_view name);  // the number of a screen
  static Ref<Text> HiddenLabel(GameObject& parent, std::string_view name, std::string_view key = {});
  static Ref<Image> Picture(GameObject& parent, std::string_view name);
  static Ref<SpriteByKeyImage> Icon(GameObject& parent, std::string_view name);

  // These have a child "Label" with the text of the key; an input shows it while it is empty.
  static Ref<Button> AddButton(GameObject& parent, std::string_view name, std::string_view key = {});
  static Ref<Toggle> Checkbox(GameObject& parent, std::string_view name, std::string_view key = {}, bool isOn = false);
  static Ref<InputField> Input(GameObject& parent, std::string_view name, std::string_view key = {}, int limit = 0);
  // The same of an object that is there already.
  static Ref<Toggle> MakeCheckbox(GameObject& object, std::string_view key = {}, bool isOn = false);
  static Ref<MeshInputField> MakeInput(GameObject& object, std::string_view key = {}, int limit = 0);
  static Ref<Button> MakeMain(const Ref<Button>& button);  // the one that a screen is for; gives it back
  /// A button that calls a method.
  template <class T, class Method, class... Constants>
  static Ref<Button> Action(GameObject& parent, std::string_view name, std::string_view key, const Ref<T>& target,
                            Method method, Constants... constants) {
    Ref<Button> button = AddButton(parent, name, key);
    button->OnClick.Wire(target, method, constants...);
    return button;
  }

  static Ref<GameObject> Prefab(std::string_view name, const Build& build);
  template <class T>
  static Ref<T> Prefab(std::string_view name, const std::function<void(T&, GameObject&)>& build) {  // T on its root
    Ref<GameObject> prefab = Prefab(name, [&](GameObject& root) { build(*root.AddComponent<T>(), root); });
    Ref<T> found = prefab->template GetComponent<T>();
    if (!found) ThrowNameTaken(name);
    return found;
  }

 private:
  [[noreturn]] static void ThrowNameTaken(std::string_view prefab);
};

}  // namespace game
