#include "battle/hud/battle_status.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/world/battle_progress.h"
#include "fx/vehicle_model/world/revealed_vehicles.h"
#include "practice/battle/practice_mines.h"
#include "practice/battle/practice_news.h"
#include "practice/battle/practice_score.h"

namespace game {
namespace {

/// Gives each player one life. The last player alive wins.
class PracticeLastStanding : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnStart() override {
    if (!Rules.HasOneLife()) return;
    isRunning = true;
    Later.Every(1, [this] { CountSeconds(); });
  }

  /// Announces the loss. A person can leave now, or watch until one player is left.
  void OnLoss(PracticeFighter& victim) override {
    if (!Rules.HasOneLife()) return;
    PracticeScore& score = Battle.Topic<PracticeScore>();
    if (ServerEntity* player = Stage.Find(victim.PlayerId())) {
      Stage.Add(*player, Make<ParticipantOutMarker>());
      Stage.Add(*player, Make<SpecialCaseMarker>());  // leaving costs nothing any more
    }
    score.UpdateStanding();
    if (victim.IsPerson() && score.CountLiving() > 1) {
      Battle.Topic<PracticeNews>().PostTo<StatusTextComponent>(victim, "Destroyed. Others fight on");
      Later.After(PracticeBattle::WreckTime, [this, &victim] { Tell(victim, Make<LeaveQuestionEvent>()); });
    }
    Later.After(PracticeBattle::WreckTime, [this, &victim] { Remove(victim); });
    CountLiving();
  }
  void OnGone(PracticeFighter&) override {
    if (isRunning) CountLiving();
  }

 private:
  void CountLiving() {
    constexpr double timeAfterLoss = 3;  // seconds
    const int living = Battle.Topic<PracticeScore>().CountLiving();
    const bool wereTwoLeft = std::exchange(areTwoLeft, living == 2);
    if (areTwoLeft != wereTwoLeft) Reveal();
    if (living <= 1) Battle.EndAfter(timeAfterLoss);
  }

  /// Lets the last two players find each other from afar.
  void Reveal() {
    if (areTwoLeft) Battle.Topic<PracticeNews>().Post<HudTextComponent>("Two are left");
    for (const PracticeFighter& fighter : Battle.Fighters()) {
      if (fighter.IsHere()) Stage.Mark<RevealedMarker>(fighter.VehicleEntity(), areTwoLeft && fighter.IsAlive());
    }
  }

  /// Increases the score of all living players, so that it is the length of a life in seconds.
  void CountSeconds() {
    for (const PracticeFighter& fighter : Battle.Fighters()) {
      if (fighter.IsAlive())
        Stage.Change<TeamScoreComponent>(Stage.Get(Battle.SideId(fighter.Side)), [](auto& score) { ++score.Score; });
    }
  }

  void Remove(const PracticeFighter& victim) {
    Battle.Topic<PracticeMines>().RemoveThoseOf(victim);
    for (const EntityId part : {victim.WeaponId(), victim.VehicleId()}) Stage.Unshare(part);
  }

  bool isRunning = false, areTwoLeft = false;
};
BATTLE_TOPIC(100, PracticeLastStanding);

}  // namespace
}  // namespace game
