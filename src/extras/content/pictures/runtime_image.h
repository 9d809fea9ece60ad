#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Animator;
class Image;
class Sprite;
class Text;
}  // namespace platform

namespace game {

class EntityBehaviour;

/// Holds a PNG or JPEG file. The view on the same entity shows the picture, then removes this component.
struct ImageBytesComponent : PlainComponent, SharedMarker {
  std::vector<std::uint8_t> Bytes;
  FIELDS(PlainComponent, Bytes)
};

/// Shows pictures that are created at run time.
class RuntimeImageView : public Behaviour, public IComponent {
 public:
  Ref<platform::Image> Image;
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Image, Animator)

  Ref<platform::Sprite> Sprite() const;
  void SetSprite(const Ref<platform::Sprite>& sprite);
};

/// Marks a place for a picture in a view. The place has an entity of its own.
class RuntimeImageSlot : public Behaviour, public IComponent {
 public:
  Ref<EntityBehaviour> Binder;
  std::int64_t Id = 0;  // id of the template for carousel items
  FIELDS(Behaviour, Binder, Id)
  std::int64_t SlotValue = 0;  // set by Bind

  void Bind(IEntity& entity, std::int64_t value);  // throws EntityAlreadyAttachedException
  void Unbind();                                   // also deletes the entity
};

/// Holds the two picture places of a view.
class ImageSlotPair : public Behaviour, public IComponent {
 public:
  Ref<RuntimeImageSlot> First, Second;
  FIELDS(Behaviour, First, Second)
};

/// Shows a text under a picture.
class ImageCaptionView : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Label;
  FIELDS(Behaviour, Label)
};

}  // namespace game
