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

/// A picture as a file, PNG or JPEG. It is shown once, by the view on the same entity.
struct ImageBytesComponent : PlainComponent, SharedMarker {
  std::vector<std::uint8_t> Bytes;
  FIELDS(PlainComponent, Bytes)
};

/// Shows pictures that were made at run time.
class RuntimeImageView : public Behaviour, public IComponent {
 public:
  Ref<platform::Image> Image;
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Image, Animator)

  Ref<platform::Sprite> Sprite() const;
  void SetSprite(const Ref<platform::Sprite>& sprite);
};

/// A place in a view that gets an entity of its own.
class RuntimeImageSlot : public Behaviour, public IComponent {
 public:
  Ref<EntityBehaviour> Binder;
  std::int64_t Id = 0;  // of the template for the items of a carousel
  FIELDS(Behaviour, Binder, Id)
  std::int64_t SlotValue = 0;  // given with the entity

  void Bind(IEntity& entity, std::int64_t value);  // EntityAlreadyAttachedException
  void Unbind();                                   // and ends the entity
};

/// A view with two such places.
class ImageSlotPair : public Behaviour, public IComponent {
 public:
  Ref<RuntimeImageSlot> First, Second;
  FIELDS(Behaviour, First, Second)
};

/// A text under a picture.
class ImageCaptionView : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Label;
  FIELDS(Behaviour, Label)
};

}  // namespace game
