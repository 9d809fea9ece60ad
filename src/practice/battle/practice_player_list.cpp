/*
 * Keeps a row of the score list for each player who is still in the battle. Once a second the
 * fighters are sorted by their place in PracticeScore, numbered, and written to components of
 * their player entities. The entities of the sides must be shared before the first update, because
 * places are worked out from the scores on them.
 */
#include <algorithm>

#include "battle/hud/score/list_members.h"
#include "model/user/user_components.h"
#include "practice/battle/practice_score.h"

namespace game {
namespace {

/// Tells the people in the battle the points of all players, and who leads.
class PracticePlayerList : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnReady() override {
    constexpr double interval = 1;  // seconds
    Update();
    Later.Every(interval, [this] { Update(); });
  }

  void OnLoss(PracticeFighter& victim) override {
    if (Rules.HasOneLife()) Stage.Add(victim.PlayerEntity(), Make<ListDimmedMarker>());
  }

 private:
  /// Orders the players of each side, or all players in a battle without sides.
  void Update() {
    std::vector<PracticeFighter*> order;
    for (PracticeFighter& fighter : Battle.Fighters()) {
      if (!fighter.HasLeft && Stage.Find(fighter.PlayerId())) order.push_back(&fighter);
    }
    const PracticeScore& score = Battle.Topic<PracticeScore>();
    // The sort is stable: players who share a place keep their order from Battle.Fighters().
    std::ranges::stable_sort(order, {}, [&](const PracticeFighter* fighter) { return score.PlaceOf(*fighter); });
    std::map<int, int> rows;  // number of rows, by side
    // A new key starts at 0, so rows begin at 1. Players of the sides 1, 2, 1 get the rows 1, 1,
    // 2; without sides they share the key 0 and get 1, 2, 3.
    for (PracticeFighter* fighter : order) Show(*fighter, ++rows[Rules.HasSides() ? fighter->Side : 0]);
  }

  void Show(const PracticeFighter& fighter, int row) {
    ServerEntity& player = fighter.PlayerEntity();
    const int points = Rules.HasSides() ? fighter.Result.Priority : Battle.Topic<PracticeScore>().Of(fighter.Side);
    // The marker is added last, and tells later calls that the points and the index exist and can
    // be compared.
    if (!player.HasComponentOf<ListMemberMarker>()) {
      Stage.Add(player, std::make_shared<PooledListGroupComponent>(Battle.Entity().Id()));
      Stage.Add(player, Make<PointsComponent>([=](auto& own) { own.Points = points; }));
      Stage.Add(player, Make<ListIndexComponent>([=](auto& own) { own.Index = row; }));
      return Stage.Add(player, Make<ListMemberMarker>());
    }
    if (player.GetComponentOf<PointsComponent>().Points == points &&
        player.GetComponentOf<ListIndexComponent>().Index == row)
      return;
    Stage.Change<PointsComponent>(player, [=](auto& own) { own.Points = points; });
    Stage.Change<ListIndexComponent>(player, [=](auto& own) { own.Index = row; });
    Stage.Send(Make<ListIndexChangedEvent>(), {&player});
  }
};
BATTLE_TOPIC(115, PracticePlayerList);

}  // namespace
}  // namespace game
