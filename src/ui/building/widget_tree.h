#pragma once

#include <memory>

#include "framework/entity.h"
#include "platform/core/color.h"
#include "platform/core/game_object.h"
#include "platform/ui/rect_transform.h"

namespace platform {
class ScrollRect;
}

namespace game {

class SpriteByKeyImage;

/// What widgets do with the objects around them.
struct WidgetTree {
  template <class T>
  static Ref<RectTransform> RectOf(const Ref<T>& part) {  // of an object or a component; InvalidCastError without one
    return Cast<RectTransform>(*part->GetTransform());
  }

  static void SetX(const Ref<RectTransform>& rect, float x);  // of the anchored position
  static void SetY(const Ref<RectTransform>& rect, float y);
  static void SetZ(const Ref<RectTransform>& rect, float z);
  static void SetHeight(const Ref<RectTransform>& rect, float height);  // of the size delta

  static std::shared_ptr<IEntity> EntityAround(const Component& component);  // of the nearest EntityBehaviour, or none
  /// Makes a behaviour a component of the entity, in place of another one of its class.
  static void Lend(const Ref<IComponent>& part, IEntity& entity);
  static void TakeBack(const Ref<IComponent>& part, IEntity& entity);  // unless another one has taken its place

  /// Makes the object a view that scrolls an empty "Content" up and down. That hangs at its upper left corner.
  static Ref<ScrollRect> BuildScrollView(GameObject& object);
  static Ref<SpriteByKeyImage> Sign(GameObject& parent, std::string_view name, std::string_view key,
                                    const Color& color);  // an icon in a colour
  /// An icon with a sprite for each number from 0 to `last`. Their keys are the prefix and the number.
  static Ref<SpriteByKeyImage> NumberedIcon(GameObject& parent, std::string_view name, std::string_view prefix,
                                            int last);
  static Ref<SpriteByKeyImage> RankIcon(GameObject& parent) { return NumberedIcon(parent, "Rank", "rank_", 10); }

  template <class T>
  static Ref<T> FindInChildren(const Ref<GameObject>& object) {  // inactive ones too
    return object->GetComponentInChildren<T>(true);
  }
};

}  // namespace game
