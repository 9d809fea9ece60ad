#pragma once

#include "framework/framework.h"

namespace game {

/// The card with the actions for the player's party. Shows only the buttons that work at the moment.
class PartyCard : public Behaviour {
 public:
  Ref<GameObject> Join, Follow;           // join the leader's battle, follow the leader
  Ref<GameObject> Choose, Again, Battle;  // ask the others for a mode, ask again, show that the battle begins
  std::vector<Ref<GameObject>> Answers;   // visible while the server waits for an answer
  Ref<GameObject> Members;                // parent of the members' rows
  FIELDS(Behaviour, Join, Follow, Choose, Again, Battle, Answers, Members)

  static constexpr float RowHeight = 32;

  static Ref<GameObject> Prefab();

  void OnEnable() override { Update(); }
  void OnDisable() override { RemoveRows(); }
  void Update() override;

 private:
  void ShowMembers();
  void PlaceRows();
  void RemoveRows();

  std::vector<Ref<GameObject>> rows;
};

}  // namespace game
