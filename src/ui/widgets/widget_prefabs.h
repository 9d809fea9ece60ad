#pragma once

#include "platform/core/game_object.h"
#include "platform/ui/font.h"

namespace platform {
class Button;
class MeshText;
class RectTransform;
class ScrollRect;
}  // namespace platform

namespace game {

/// Parts for build functions. Fields, toggles and dropdowns have a `Build` of their own.
struct WidgetPrefabs {
  static Ref<RectTransform> Place(GameObject& object, const Vector2& position, const Vector2& size);  // by its middle
  static Ref<RectTransform> Stretch(GameObject& object);                                              // over its parent

  /// A child that covers the object, and that the pointer passes through.
  static Ref<MeshText> AddLabel(GameObject& parent, std::string name, std::string_view text = {});
  /// A child with a picture, and a label named "Caption".
  static Ref<Button> AddButton(GameObject& parent, std::string name, std::string_view caption, const Vector2& position,
                               const Vector2& size = {200, 40});
  /// Makes the object a view that scrolls an empty "Content" up and down. That hangs at its upper left corner.
  static Ref<ScrollRect> BuildScrollView(GameObject& object);
};

}  // namespace game
