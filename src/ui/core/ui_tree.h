#pragma once

#include "framework/framework.h"
#include "platform/ui/button.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/core/localization.h"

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
  static void OwnEntity(GameObject& object);  // which lives while the object is active

  static Ref<GameObject> Child(GameObject& parent, std::string_view name, const Build& build = {});
  static Ref<GameObject> Hidden(GameObject& parent, std::string_view name, const Build& build = {});  // inactive
  static Ref<GameObject> Row(GameObject& parent, std::string_view name, const Build& build = {});  // children share it
  static Ref<GameObject> Column(GameObject& parent, std::string_view name, const Build& build = {});
  template <class T>
  static Ref<T> Add(GameObject& parent, std::string_view name, const std::function<void(T&)>& build = {}) {
    Ref<T> added;
    Child(parent, name, [&](GameObject& object) {
      added = object.AddComponent<T>();
      if (build) build(*added);
    });
    return added;
  }

  /// The pointer passes through it. Without a key its text is up to the code.
  static Ref<Text> Label(GameObject& parent, std::string_view name, std::string_view key = {});
  static Ref<Button> AddButton(GameObject& parent, std::string_view name, std::string_view key = {});  // with a "Label"
};

}  // namespace game
