/*
 * Controls two things on the player's machine during a battle: whether the screen stays on, and
 * whether the cursor is locked or free. StoredCursorState, on the entity with the setting, holds
 * the state to which the cursor returns after an interruption. It exists from the arrival of the
 * player's vehicle to the end of the battle, and its presence decides whether the handlers for
 * drivers or those for spectators apply. An open dialog holds back the handlers that would lock
 * the cursor, and the stored state is applied when its marker goes.
 */
#include "battle/camera/modes/camera_modes.h"
#include "battle/input/action_names.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "platform/machine/screen.h"
#include "services/loop/frame_tickers.h"
#include "services/scene/scene_names.h"

namespace game {
namespace {

/// Keeps the screen on during battles, because a player in an ambush does not touch mouse or keys for a while.
class BattleWakeSystem : public EntityLookup {
 public:
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  BattleWakeSystem() {
    On<&BattleWakeSystem::Begin>();
    On<&BattleWakeSystem::End>();
  }
  void Begin(ComponentAddedEvent&, BattleNode&) { Screen::KeepsAwake = true; }
  // Without this, the screen would also stay on after the battle.
  void End(ComponentRemovedEvent&, BattleNode&) { Screen::KeepsAwake = false; }
};

/// Decides whether the mouse steers the vehicle, which hides the cursor, or the player can use the cursor.
class CursorLockSystem : public EntityLookup {
 public:
  struct OwnVehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<DriveInputComponent> Driver;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct SettingNode : Node {
    Has<CursorLockSetting> Setting;
  };
  struct StoredNode : SettingNode {
    Has<StoredCursorState> Stored;
  };
  // The exact opposite of StoredNode, so that for one key press or event either the driver's or
  // the spectator's handler runs, not both.
  struct SpectatorNode : SettingNode {
    Lacks<StoredCursorState> HasNoVehicle;
  };
  struct DialogNode : Node {
    Has<DialogOpenMarker> NeedsCursor;
  };
  using OptionalDialog = All<Optional<DialogNode>>;

  CursorLockSystem() {
    On<&CursorLockSystem::LockIfSet>();
    On<&CursorLockSystem::LockForSpectator>();
    On<&CursorLockSystem::MarkLocked>();
    On<&CursorLockSystem::Free>();
    On<&CursorLockSystem::LockOnFlag>();
    // With a vehicle, both handlers match the same entity and the last one decides. If the player
    // has freed the cursor by key, LockOnFlag locks it and this one then frees it again; in the
    // other order it would end up locked.
    On<&CursorLockSystem::RestoreOnFlag>().After<&CursorLockSystem::LockOnFlag>();
    On<&CursorLockSystem::ConfineIfLocked>();
    On<&CursorLockSystem::Restore>();
    On<&CursorLockSystem::RestoreForSpectator>();
    On<&CursorLockSystem::RestoreAfterDialog>();
    On<&CursorLockSystem::ToggleByKey>();
    On<&CursorLockSystem::HoldToFree>();
    On<&CursorLockSystem::HoldToConfine>();
  }

  void LockIfSet(ComponentAddedEvent&, OwnVehicleNode&, All<SettingNode> options, OptionalDialog dialog) {
    // The component can still be there from an earlier vehicle of the same battle, because only
    // the end of the battle removes it.
    options->Entity->AddComponentIfAbsent<StoredCursorState>();
    auto& stored = options->Entity->GetComponentOf<StoredCursorState>();
    Store(stored);
    // Without the setting, the cursor keeps its present state, which has just been stored as the
    // one to return to.
    if (!options->Setting->LockCursor) return;
    stored.Visible = false;
    stored.LockState = CursorLockMode::Locked;
    // With an open dialog, only the stored state changes. RestoreAfterDialog applies it later.
    if (!dialog) Set(stored.Visible, stored.LockState);
  }
  /// Locks the cursor for a spectator, because the mouse turns the free camera.
  void LockForSpectator(ComponentAddedEvent&, NodeWith<FreeModeMarker>&, All<SpectatorNode> options, All<BattleNode>,
                        OptionalDialog dialog) {
    if (options->Setting->LockCursor && !dialog && !IsErrorScene()) Set(false, CursorLockMode::Locked);
  }
  // The marker does not depend on the setting, so it does not tell whether the cursor is really
  // locked.
  void MarkLocked(ComponentAddedEvent&, OwnVehicleNode& vehicle) {
    vehicle.Entity->AddComponentIfAbsent<CursorLockedMarker>();
  }
  void Free(ComponentRemovedEvent&, BattleNode&, All<SettingNode> options) {
    Set(true, CursorLockMode::None);
    // From here on the entity counts as a spectator's again, until the next vehicle arrives.
    options->Entity->RemoveComponentIfPresent<StoredCursorState>();
  }

  // Locks the cursor when the window has the focus again. An open dialog needs the cursor, and no key would release it.
  void LockOnFlag(ApplicationFocusEvent& event, SettingNode& options, All<BattleNode>, OptionalDialog dialog) {
    if (event.HasFocus && options.Setting->LockCursor && !dialog && !IsErrorScene()) Set(false, CursorLockMode::Locked);
  }
  void RestoreOnFlag(ApplicationFocusEvent& event, StoredNode& options, OptionalDialog dialog) {
    if (event.HasFocus && !dialog && !IsErrorScene()) SetStored(options);
  }

  void ConfineIfLocked(CursorNeededEvent&, SettingNode&) {
    // Leaves a free cursor as it is. For spectators, who have no stored state, the confined mode
    // also serves as the note that the cursor was locked before; RestoreForSpectator checks for
    // it.
    if (*Cursor::LockState == CursorLockMode::Locked) Set(true, CursorLockMode::Confined);
  }
  void Restore(CursorReturnedEvent&, StoredNode& options, OptionalDialog dialog) {
    if (!dialog) SetStored(options);
  }
  void RestoreForSpectator(CursorReturnedEvent&, SpectatorNode& options, All<BattleNode>, OptionalDialog dialog) {
    const bool wasTaken = *Cursor::LockState == CursorLockMode::Confined;
    if (options.Setting->LockCursor && wasTaken && !dialog) Set(false, CursorLockMode::Locked);
  }
  // Follows the dialog's own RestoreCursor, which knows only the state from when it opened. A
  // vehicle that arrived in the meantime has changed the stored state, and this applies it.
  // Spectators have no stored state and keep what the dialog restored.
  void RestoreAfterDialog(ComponentRemovedEvent&, DialogNode&, All<StoredNode> options) { SetStored(*options); }

  void ToggleByKey(FrameEvent&, StoredNode& options, All<BattleNode>) {
    if (!InputService->IsActionTriggered(InputActionNames::ToggleCursor)) return;
    bool isVisible = !*Cursor::Visible;
    // A visible cursor becomes hidden, and locked if the setting asks for it; otherwise it is
    // hidden but can still move. A hidden cursor becomes visible and free whatever the setting is.
    Set(isVisible, !isVisible && options.Setting->LockCursor ? CursorLockMode::Locked : CursorLockMode::None);
    // Makes the choice last: later restores, such as after a dialog or a change of focus, return
    // to it.
    Store(*options.Stored);
  }
  // Frees the cursor while the key is held. The free state is deliberately not stored, so that the
  // release can go back to what was there before.
  void HoldToFree(FrameEvent&, StoredNode& options, All<BattleNode>) {
    if (InputService->IsActionTriggered(InputActionNames::FreeCursor)) Set(true, CursorLockMode::None);
    if (InputService->IsActionReleased(InputActionNames::FreeCursor)) SetStored(options);
  }
  // Without a stored state, the release can only go back to the locked cursor. That would be wrong
  // for players who have turned the lock off, so for them the key does nothing.
  void HoldToConfine(FrameEvent&, SpectatorNode& options, All<BattleNode>) {
    if (!options.Setting->LockCursor) return;
    if (InputService->IsActionTriggered(InputActionNames::FreeCursor)) Set(true, CursorLockMode::Confined);
    if (InputService->IsActionReleased(InputActionNames::FreeCursor)) Set(false, CursorLockMode::Locked);
  }

  static inline Injected<IInputService> InputService;

 private:
  static void Set(bool isVisible, CursorLockMode mode) {
    Cursor::LockState = mode;
    Cursor::Visible = isVisible;
  }
  static void Store(StoredCursorState& state) {
    state.Visible = Cursor::Visible;
    state.LockState = Cursor::LockState;
  }
  static void SetStored(const StoredNode& options) { Set(options.Stored->Visible, options.Stored->LockState); }
  static bool IsErrorScene() { return SceneManager::GetActiveScene() == SceneManager::GetSceneByName(SceneNames[1]); }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, BattleWakeSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, CursorLockSystem);

}  // namespace game
