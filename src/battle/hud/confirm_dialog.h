#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"
#include "platform/machine/cursor.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/localization.h"

namespace platform {
struct Input;
}  // namespace platform

namespace game {

class IEntity;
class IInputService;

/// Asks whether the player really wants to leave. While it is open, the pointer is free and the vehicle gets no input.
class BattleConfirmDialog : public Behaviour, public IComponent {
 public:
  // Triggers of the cancel button's animator.
  static constexpr std::string_view HighlightedTrigger = "Highlighted", NormalTrigger = "Normal";

  Ref<Text> TitleText, DetailText, StatusText;
  Ref<Component> ModeHiddenElement;
  Ref<Text> InfoText, HintText, ExtraText;
  Ref<Button> ConfirmButton, CancelButton;
  Color SpecialColor = UiSurface::Warning, NormalColor = UiSurface::Text;
  Ref<Component> NormalOnlyElement;
  /// By index: 0 and 1 are titles, 3 and 4 the information for each variant, 5 and 6 hints, 7 is the status. 8 to 10
  /// are the status, information and hint of special cases.
  std::vector<LocalizedKey> Texts;
  FIELDS(Behaviour, TitleText, DetailText, StatusText, ModeHiddenElement, InfoText, HintText, ExtraText, ConfirmButton,
         CancelButton, SpecialColor, NormalColor, NormalOnlyElement, Texts)

  /// Opens the dialog. `context` gets a DialogClosedEvent when it closes.
  void Show(IEntity& subject, IEntity& context, std::uint8_t variant, bool opponentsRemain, bool isSpecial);
  void Close();
  void SaveAndReleaseCursor();
  void RestoreCursor() const;

  void Start() override;
  void Update() override;
  void OnDisable() override;
  void OnApplicationQuit() override { isArmed = false; }

  static inline Injected<IInputService> Input;

 private:
  void Confirm();
  void ShowSpecialTexts() const;
  void ShowNormalTexts(std::uint8_t variant, bool opponentsRemain, bool isRated) const;

  std::shared_ptr<IEntity> subject, context;
  int openedIn = 0;  // frame number, so that the key press that opens the dialog does not close it as well
  bool isArmed = true;
  bool hasReleasedCursor = false;
  CursorLockMode savedLockState = CursorLockMode::None;
  bool wasCursorVisible = true;
};

struct LeavingCountsMarker : PlainComponent, SharedMarker {};  // on the dialog's context: leaving has a penalty

struct DialogConfirmedEvent : EcsEvent, SharedMarker {};  // to the dialog's subject
struct DialogClosedEvent : EcsEvent {};                   // to the dialog's context

}  // namespace game
