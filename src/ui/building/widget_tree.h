#pragma once

#include <memory>

#include "framework/entity.h"
#include "platform/core/color.h"
#include "platform/core/game_object.h"
#include "platform/ui/rect_transform.h"

namespace platform {
class ScrollRect;
struct PointerEventData;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// Finds, places and builds the objects around a widget.
struct WidgetTree {
  template <class T>
  static Ref<RectTransform> RectOf(const Ref<T>& part) {  // throws InvalidCastError if the object has no RectTransform
    return Cast<RectTransform>(*part->GetTransform());
  }

  static void SetX(const Ref<RectTransform>& rect, float x);  // changes the anchored position
  static void SetY(const Ref<RectTransform>& rect, float y);
  static void SetZ(const Ref<RectTransform>& rect, float z);
  static void SetHeight(const Ref<RectTransform>& rect, float height);  // changes the size delta

  /// Returns the entity of the nearest EntityBehaviour on the object or above, or null.
  static std::shared_ptr<IEntity> EntityAround(const Component& component);
  /// Adds a behaviour to the entity as a component. Replaces a component of the same class.
  static void Lend(const Ref<IComponent>& part, IEntity& entity);
  static void TakeBack(const Ref<IComponent>& part, IEntity& entity);  // does nothing if `part` was replaced

  /// Makes the object a view that scrolls vertically. The empty child "Content" starts at its upper left corner.
  static Ref<ScrollRect> BuildScrollView(GameObject& object);
  /// Scrolls by `step` for each notch of the mouse wheel, at most to the end of the content.
  static void ScrollByWheel(ScrollRect& view, PointerEventData* data, float step);
  static Ref<SpriteByKeyImage> Sign(GameObject& parent, std::string_view name, std::string_view key,
                                    const Color& color);  // coloured icon
  /// Adds an icon with a sprite for each number from 0 to `last`. The key of a sprite is `prefix` and the number.
  static Ref<SpriteByKeyImage> NumberedIcon(GameObject& parent, std::string_view name, std::string_view prefix,
                                            int last);
  static Ref<SpriteByKeyImage> RankIcon(GameObject& parent) { return NumberedIcon(parent, "Rank", "rank_", 10); }

  template <class T>
  static Ref<T> FindInChildren(const Ref<GameObject>& object) {  // includes inactive children
    return object->GetComponentInChildren<T>(true);
  }
};

}  // namespace game
