/*
 * Switches the contexts of the input service between driving, typing and mouse look as the chat,
 * dialogs, window focus and cursor change. Apart from a new vehicle, whatever may bring mouse look
 * back goes through MouseLookResumeEvent, whose handler checks for a dialog, an open chat, the
 * cursor setting and the held key. The second system keeps markers on the chat's entity, one for
 * typing and one for a mouse press that is not yet released, and uses them to end the typing on a
 * click.
 */
#include "account/chat/input_contexts.h"

#include "account/chat/battle_chat.h"
#include "battle/hud/confirm_dialog.h"
#include "battle/hud/hud_nodes.h"
#include "battle/input/action_names.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_binding.h"
#include "battle/input/input_service.h"
#include "framework/system.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "services/loop/frame_tickers.h"

namespace game {
namespace {

using OptionsNode = NodeWith<CursorLockSetting>;
using OpenChatNode = NodeWith<ChatInputOpenMarker>;

/// Decides in battle whether keys and mouse drive the vehicle or serve the chat and the panels.
class InputContextSystem : public EntityLookup {
 public:
  using OptionalDialog = All<Optional<NodeWith<DialogOpenMarker>>>;
  using OptionalChat = All<Optional<OpenChatNode>>;

  InputContextSystem() {
    On<&InputContextSystem::EndBattleInput>();
    On<&InputContextSystem::ResumeWithFocus>();
    On<&InputContextSystem::WatchFreeKey>();
    On<&InputContextSystem::EnterChatTyping>();
    On<&InputContextSystem::EndChatInput>();
    On<&InputContextSystem::FreeCursorForChat>();
    On<&InputContextSystem::ReturnCursorOfChat>();
    OnLate<&InputContextSystem::KeepCursorForChat>();
    On<&InputContextSystem::CloseMouseLook>();
    On<&InputContextSystem::ResumeAfter>();
    On<&InputContextSystem::OpenMouseLook>();
    On<&InputContextSystem::ResumeMouseLook>();
  }

  void EndBattleInput(ComponentRemovedEvent&, HudNodes::Battle&) {
    // Also puts the Start context back, so that a chat still open at the end of the battle does
    // not leave the keys in typing.
    LeaveChatTyping();
    Input->DeactivateContext(InputContexts::MouseLook);
  }
  void ResumeWithFocus(ApplicationFocusEvent& event, OptionsNode& options, All<HudNodes::Battle>) {
    if (!event.HasFocus) return;
    // Typing ends even if the chat is still open. Mouse look stays closed in that case, because
    // ResumeMouseLook finds the open chat.
    LeaveChatTyping();
    ScheduleEventOfTypeOnNode<MouseLookResumeEvent>(options);
  }
  void WatchFreeKey(FrameEvent&, OptionsNode& options, All<HudNodes::Battle>) {
    // The two checks are independent: if the key goes down and up within one frame, mouse look
    // closes and the request to resume still follows.
    if (Input->IsActionTriggered(InputActionNames::FreeCursor)) Input->DeactivateContext(InputContexts::MouseLook);
    if (Input->IsActionReleased(InputActionNames::FreeCursor)) ScheduleEventOfTypeOnNode<MouseLookResumeEvent>(options);
  }

  void EnterChatTyping(ComponentAddedEvent&, OpenChatNode&) {
    // Start has to be off while typing, or the letters would also act as commands. LeaveChatTyping
    // reverses this step and the next one, but not the closing of mouse look, which comes back
    // through ResumeAfter.
    Input->DeactivateContext(InputContexts::Start);
    Input->ActivateContext(ChatTypingContext::Name);
    Input->DeactivateContext(InputContexts::MouseLook);
  }
  void EndChatInput(ComponentRemovedEvent&, OpenChatNode&) { LeaveChatTyping(); }
  /// Frees the cursor, so that the player can click on a channel.
  void FreeCursorForChat(ComponentAddedEvent&, OpenChatNode&, All<OptionsNode> options) {
    ScheduleEventOfTypeOnNode<CursorNeededEvent>(*options);
  }
  void ReturnCursorOfChat(ComponentRemovedEvent&, OpenChatNode&, All<OptionsNode> options, All<HudNodes::Battle>) {
    ScheduleEventOfTypeOnNode<CursorReturnedEvent>(*options);
  }
  /// Frees the cursor again if something else has locked it, such as a new vehicle.
  void KeepCursorForChat(FrameEvent&, OpenChatNode&, All<OptionsNode> options) {
    if (*Cursor::LockState == CursorLockMode::Locked) ScheduleEventOfTypeOnNode<CursorNeededEvent>(*options);
  }
  void CloseMouseLook(CursorNeededEvent&, OptionsNode&) { Input->DeactivateContext(InputContexts::MouseLook); }
  // Only asks for mouse look; the conditions are checked in ResumeMouseLook. Closing the chat can
  // lead here in two ways, by the returned cursor and by the closed marker.
  void ResumeAfter(AnyOf<When<DialogClosedEvent, HudNodes::Battle>, When<CursorReturnedEvent, OptionsNode>,
                         When<ComponentAddedEvent, NodeWith<ChatInputClosedMarker>>>,
                   All<OptionsNode> options, All<HudNodes::Battle>) {
    ScheduleEventOfTypeOnNode<MouseLookResumeEvent>(*options);
  }

  void OpenMouseLook(ComponentAddedEvent&, HudNodes::OwnVehicle&, All<OptionsNode> options, OptionalDialog dialog,
                     OptionalChat chat) {
    // Unlike ResumeMouseLook, this does not ask whether the key that frees the cursor is held.
    SetMouseLook(dialog || chat, options->Its->LockCursor);
  }
  void ResumeMouseLook(MouseLookResumeEvent&, OptionsNode& options, OptionalDialog dialog, OptionalChat chat) {
    SetMouseLook(dialog || chat, options.Its->LockCursor && !Input->IsActionHeld(InputActionNames::FreeCursor));
  }

 private:
  static void LeaveChatTyping() {
    Input->DeactivateContext(ChatTypingContext::Name);
    Input->ActivateContext(InputContexts::Start);
  }
  // Has three outcomes: forbidden closes mouse look, even if it is wanted; wanted alone opens it;
  // neither leaves it as it is. So turning LockCursor off does not close mouse look here.
  static void SetMouseLook(bool isForbidden, bool isWanted) {
    if (isForbidden) {
      Input->DeactivateContext(InputContexts::MouseLook);
    } else if (isWanted) {
      Input->ActivateContext(InputContexts::MouseLook);
    }
  }

  static inline Injected<IInputService> Input;
};
INSTALL("HudInstaller.RegisterSystems", 500, InputContextSystem);

/// Ends the typing when the player clicks with the left button.
class ChatTypingInputSystem : public EntityLookup {
 public:
  using TypingNode = NodeWith<ChatTypingMarker>;
  using PressedNode = NodeWith<ChatPointerDownMarker>;

  ChatTypingInputSystem() {
    On<&ChatTypingInputSystem::BeginTyping>();
    On<&ChatTypingInputSystem::EndTyping>();
    On<&ChatTypingInputSystem::PointerDown>();
    // Runs late in the frame, after PointerDown has had its turn.
    OnLate<&ChatTypingInputSystem::PointerUp>();
  }

  void BeginTyping(ComponentAddedEvent&, OpenChatNode& chat) {
    Input->ActivateContext(ChatTypingContext::Name);
    chat.Entity->AddComponentIfAbsent<ChatTypingMarker>();
  }
  void EndTyping(ComponentRemovedEvent&, OpenChatNode& chat) {
    Input->DeactivateContext(ChatTypingContext::Name);
    chat.Entity->RemoveComponentIfPresent<ChatTypingMarker>();
  }
  void PointerDown(FrameEvent&, TypingNode& chat) {
    // Remembers that the press began during typing; PointerUp ignores a release without this
    // marker.
    if (Input->IsMouseButtonDown(PointerAxes::LeftButton)) chat.Entity->AddComponentIfAbsent<ChatPointerDownMarker>();
  }
  void PointerUp(FrameEvent&, PressedNode& chat) {
    if (!Input->IsMouseButtonUp(PointerAxes::LeftButton)) return;
    // The chat may have closed between press and release. EndTyping has then left the context
    // already, and only the press marker is still to be removed.
    if (chat.Entity->HasComponentOf<ChatTypingMarker>()) Input->DeactivateContext(ChatTypingContext::Name);
    chat.Entity->RemoveComponentOf<ChatPointerDownMarker>();
  }

 private:
  static inline Injected<IInputService> Input;
};
INSTALL("HudInstaller.RegisterSystems", 500, ChatTypingInputSystem);

}  // namespace
}  // namespace game
