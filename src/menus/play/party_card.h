#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// What the player can do about his party. Only the buttons show that do something now.
class PartyCard : public Behaviour {
 public:
  Ref<GameObject> Join, Follow;           // the leader: into his battle, or to where he goes
  Ref<GameObject> Choose, Again, Search;  // the party, once it was chosen, and the search that runs
  std::vector<Ref<GameObject>> Answers;   // while the server waits for one
  Ref<Text> Members;
  FIELDS(Behaviour, Join, Follow, Choose, Again, Search, Answers, Members)

  static Ref<GameObject> Prefab();

  void OnEnable() override { Update(); }
  void Update() override;
};

}  // namespace game
