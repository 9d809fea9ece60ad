#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "menus/players/target_options.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "ui/popups/pointer_popup.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Button;
}  // namespace platform

namespace game {

class IEntity;

/// Copies a text of the form "head:tail", or one of its parts.
class CopyPopup : public PointerPopup, public ITooltipContent {
 public:
  Ref<Button> CopyAllButton, CopyHeadButton, CopyTailButton;
  LocalizedKey Confirmation;
  FIELDS(PointerPopup, CopyAllButton, CopyHeadButton, CopyTailButton, Confirmation)
  std::string Text;

  void SetData(const Boxed& data) { Text = data ? data.As<std::string>() : ""; }
  void SetContent(const Boxed& content) override { SetData(content); }
  void CopyAll() { Copy(Text); }
  void CopyHead();
  void CopyTail() { Copy(Text.substr(Text.find(':') + 1)); }
  void Awake() override;

 private:
  void Copy(const std::string& part);
};

/// On a label whose text can be copied through that popup.
struct CopyMenuSource : Behaviour, IComponent {
  Ref<GameObject> PopupPrefab;
  Ref<platform::Text> Label;
  FIELDS(Behaviour, PopupPrefab, Label)
};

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
