#pragma once

#include <list>

#include "net/server/game_server.h"

namespace game {

/// The world of a battle. Tells its members, the people who fight or watch, what each of them may know.
class PracticeStage : public ServerWorld {
 public:
  struct Member {
    ServerClient& Client;
    EntityId Player = 0;       // entity of the member's player; 0 while the member loads the map
    bool KnowsBattle = false;  // false while the member loads the map: then only a few entities are shown
  };

  bool HasSides = true;  // without sides, each member sees everybody else as an enemy

  Member& Join(ServerClient& client);
  void ShowTo(Member& member, EntityId id);
  void ShowAllTo(Member& member);  // the member's own player first
  void Leave(const ServerClient& client);
  // Return null for bots, and for people who have left.
  Member* MemberOf(const ServerClient& client);
  Member* MemberOf(EntityId player);
  const std::list<Member>& Members() const { return members; }
  bool DrivesBots(const ServerClient& client) const { return driver == &client; }

  /// Shares an entity that only the member with this player sees.
  ServerEntity& ShareWith(EntityId player, EntityId id, std::vector<ComponentPointer> components, std::string text);
  void SendTo(EntityId player, std::shared_ptr<EcsEvent> event, std::initializer_list<ServerEntity*> targets);
  /// Tells all members except the sender. Changes of components were already applied.
  void PassOn(const ServerClient& sender, const std::shared_ptr<INetCommand>& command);

 private:
  void Say(std::shared_ptr<INetCommand> command) override;
  void Tell(Member& member, const std::shared_ptr<INetCommand>& command);
  bool Hides(const Member& member, const ServerEntity& entity, const ClassInfo& component) const;
  void ChooseDriver();

  std::list<Member> members;
  std::map<EntityId, EntityId> onlyFor;  // players who see an entity alone, by the id of the entity
  const ServerClient* driver = nullptr;  // its game drives the bots
};

}  // namespace game
