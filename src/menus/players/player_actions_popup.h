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

// To the player that the popup is about, and so to the server.
struct EntityActionSecondEvent : EcsEvent, SharedMarker {};  // the user, who leaves his room
struct EntityActionThirdEvent : EcsEvent, SharedMarker {};   // make him the leader of the room
struct EntityActionFourthEvent : EcsEvent, SharedMarker {};  // remove him from it
/// To nobody in particular: the user wants to see his own profile.
struct EntityActionAlternativeEvent : EcsEvent {};

using EntityActionOptions = TargetPopupOptions;

/// What the user can do about a player.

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
