#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret_detach.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "practice/battle/practice_topic.h"

namespace game {
namespace {

/// Passes on what a game says about its vehicles, so that the other games show it.
class PracticeRelay : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnCommand(INetCommand& command) override {
    // Members are told at once, so nobody keeps this pointer.
    const std::shared_ptr<INetCommand> said(std::shared_ptr<void>(), &command);
    const auto* about = dynamic_cast<const EntityComponentCommand*>(&command);
    if (about && Battle.OwnerOf(about->Entity)) Stage.PassOn(*Battle.Speaker, said);
    const auto* sent = dynamic_cast<const SendEventCommand*>(&command);
    // Every game reports the explosion of an object without an owner.
    const PracticeFighter* owner = sent && !sent->Entities.empty() ? Battle.OwnerOf(sent->Entities.front()) : nullptr;
    if (!owner) return;
    if (const auto* moved = dynamic_cast<const MovementSendEvent*>(&*sent->Event)) {
      if (owner->IsOutdated(moved->Packet)) return;
      auto heard = std::make_shared<SendEventCommand>();
      heard->Event = Make<MovementReceivedEvent>([&](auto& movement) { movement.Packet = moved->Packet; });
      heard->Entities = sent->Entities;
      Stage.PassOn(*Battle.Speaker, heard);
    } else if (IsSeenByOthers(*sent->Event)) {
      Stage.PassOn(*Battle.Speaker, said);
    }
  }

 private:
  template <class... E>
  static bool IsOneOf(const EcsEvent& event) {
    return (dynamic_cast<const E*>(&event) || ...);
  }
  static bool IsSeenByOthers(const EcsEvent& event) {
    return IsOneOf<HitListEvent, ProjectileHitListEvent, SplashResultEvent, BarrelDirectionEvent, MuzzleIndexEvent,
                   TurretVelocityEvent>(event);
  }
};
BATTLE_TOPIC(5, PracticeRelay);

}  // namespace
}  // namespace game
