/*
 * Provides the fixture for tests of the battle display: a team battle with the local player on
 * side 1, an opponent on side 2, the player's vehicle and a key binding for looking around. Tests
 * use its helpers to ask whether the keys for driving and looking still get through, or whether a
 * dialog has taken them.
 */
#pragma once

#include <gtest/gtest.h>

#include "battle/hud/confirm_dialog.h"
#include "battle/hud/hud_test.h"
#include "battle/input/action_names.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_binding.h"
#include "battle/input/input_service.h"
#include "battle/world/battle_progress.h"
#include "framework/entity.h"
#include "framework/injected.h"
#include "model/battle/battle.h"
#include "model/battle/player.h"
#include "platform/machine/input.h"

namespace game {

/// The display of a running battle, with the player's vehicle, an enemy and the keys.
class BattlePanels : public HudTest {
 protected:
  BattlePanels() {
    me.AddComponentOf<LocalPlayerComponent>();
    options.GetComponentOf<CursorLockSetting>().LockCursor = true;
    input.RegisterBinding(std::make_shared<InputBinding>(InputBinding{
        .Query = {"Look", std::string(InputContexts::MouseLook)}, .Action = {"Test", "Look"}, .Keys = {KeyCode::F9}}));
    OwnVehicle();
    Frame();
  }

  // The answer is taken while the key is down. The release and the second frame leave the input as
  // it was, so calls can follow one another.
  bool Answers(std::string_view action, KeyCode key) {
    Press(key);
    Frame();
    const bool isHeld = input.IsActionHeld(action);
    Release(key);
    Frame();
    return isHeld;
  }
  bool Drives() { return Answers(DriveActions::Forward, KeyCode::W); }
  bool Looks() { return Answers("Look", KeyCode::F9); }
  BattleConfirmDialog& Dialog() { return Widget<BattleConfirmDialog>(); }

  // These are initialised in order before the constructor's body, which already uses them.
  IInputService& input = *Injected<IInputService>();
  IEntity &options = Entity<CursorLockSetting>(), &battle = Entity<BattleComponent, TeamBattleMarker>();
  IEntity &me = Player("Me", 1), &enemy = Player("Bob", 2);
};

}  // namespace game
