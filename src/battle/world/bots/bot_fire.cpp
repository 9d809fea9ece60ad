#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_input.h"
#include "battle/world/bots/bot_brain.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

namespace {

/// Pulls the triggers of bots, by the rules that hold for players.
class BotFireSystem : public EntityLookup {
 public:
  struct BotNode : Node {
    Has<BotCombat> Combat;
    Has<BotBrain> Brain;
    Has<ControlEnabledComponent> IsEnabled;
  };
  using BotOf = Joined<VehicleGroupComponent, BotNode>;

  BotFireSystem() {
    On<&BotFireSystem::Fire>();
    On<&BotFireSystem::FireSustained>();
  }

  void Fire(FrameEvent&, PlainTriggerNode& weapon, BotOf bot) {
    if (!bot->Combat->Fire || weapon.Cooldown->Value > 0) return;
    FireWeapon(*weapon.Entity);
  }
  void FireSustained(FrameEvent&, SustainedTriggerNode& weapon, BotOf bot) {
    if (!bot->Combat->Fire || !weapon.IsReady()) return;
    FireWeapon(*weapon.Entity);
    ScheduleEventOfTypeOnNode<FireSustainEvent>(weapon);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BotFireSystem);

}  // namespace game
