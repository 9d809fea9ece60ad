#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// The card with the actions for the player's party. Shows only the buttons that work at the moment.
class PartyCard : public Behaviour {
 public:
  Ref<GameObject> Join, Follow;           // join the leader's battle, follow the leader
  Ref<GameObject> Choose, Again, Search;  // choose the party, ask the party again, show the running search
  std::vector<Ref<GameObject>> Answers;   // visible while the server waits for an answer
  Ref<Text> Members;
  FIELDS(Behaviour, Join, Follow, Choose, Again, Search, Answers, Members)

  static Ref<GameObject> Prefab();

  void OnEnable() override { Update(); }
  void Update() override;
};

}  // namespace game
