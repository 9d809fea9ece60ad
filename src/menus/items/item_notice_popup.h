#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// On an entity that the player is still to be told of.
struct NoticeMarker : PlainComponent, SharedMarker {};
struct NoticeAltMarker : PlainComponent, SharedMarker {};
/// To the server, on that entity: the player takes what the notice offers.
struct NoticeConfirmEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(EcsEvent, Target)
};

/// Tells of something that the player has got.
class ItemNoticePopup : public Behaviour {
 public:
  static constexpr std::string_view VariantParam = "Variant";
  static constexpr EntityId OfferedItemId = -370755132;

  Ref<Text> TitleText, LineText, CountText, ValueText;
  Ref<Button> CloseButton;
  Ref<SpriteByKeyImage> Icon;
  std::string ValueFormat = "{0}";
  FIELDS(Behaviour, TitleText, LineText, CountText, ValueText, CloseButton, Icon, ValueFormat)
  std::shared_ptr<IEntity> Entity;

  static Ref<ItemNoticePopup> Build(GameObject& object);
  bool Show(IEntity& entity);  // whether the entity has one of the two markers
  void Close();
  void Confirm();
  void SetValue(std::int64_t value);

  void Start() override;
  void Update() override;
  void OnDisable() override;

 private:
  bool started = false;
};

}  // namespace game
