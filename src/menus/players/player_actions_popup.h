#pragma once

#include "framework/event.h"
#include "menus/players/target_options.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/pointer_popup.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Button;
}  // namespace platform

namespace game {

class IEntity;

// The actions of an `EntityActionPopup`. To the entity of its player, and forwarded to the server.
struct EntityActionSecondEvent : EcsEvent, SharedMarker {};  // to the user: leaves the room
struct EntityActionThirdEvent : EcsEvent, SharedMarker {};   // makes the player the leader of the room
struct EntityActionFourthEvent : EcsEvent, SharedMarker {};  // removes the player from the room
/// To no particular entity: opens the user's own profile.
struct EntityActionAlternativeEvent : EcsEvent {};

using EntityActionOptions = TargetPopupOptions;

/// Lists what the user can do about a player.
class EntityActionPopup : public PointerPopup, public ITooltipContent {
 public:
  Ref<Button> PrimaryButton, SecondButton, ThirdButton, FourthButton, FifthButton, AlternativeButton;
  Ref<GameObject> ExtraObject;
  LocalizedKey ConfirmKey;
  FIELDS(PointerPopup, PrimaryButton, SecondButton, ThirdButton, FourthButton, FifthButton, AlternativeButton,
         ExtraObject, ConfirmKey)

  static Ref<GameObject> Prefab();

  void Setup(const EntityActionOptions& options);
  void SetContent(const Boxed& content) override { Setup(content.As<EntityActionOptions>()); }
  void Awake() override;

 private:
  void Primary();
  template <class E>
  void SendAndHide();
  void Fifth();
  void Alternative();

  std::shared_ptr<IEntity> entity;
};

}  // namespace game
