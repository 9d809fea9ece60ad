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

// On an entity whose notice the player has not seen yet.
struct NoticeMarker : PlainComponent, SharedMarker {};
struct NoticeAltMarker : PlainComponent, SharedMarker {};
/// To the server, on the entity of a notice: the player accepts the offered item.
struct NoticeConfirmEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(EcsEvent, Target)
};

/// Tells the player about a new item.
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
  bool Show(IEntity& entity);  // returns whether the entity has a NoticeMarker or NoticeAltMarker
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
