#pragma once

#include "net/server/game_server.h"

namespace game {

/// Components by the names of their classes, with the values of their fields in order of declaration; those of a list
/// with commas between them. Classes that the game does not have yet are passed over, so the server is always ahead of
/// the features and never waits for them.
class NamedComponents {
 public:
  using Values = std::vector<std::string>;

  NamedComponents& Add(std::string_view name, const Values& values = {});
  NamedComponents& Join(std::string_view group, EntityId key);

  std::vector<ComponentPointer> List;
  std::vector<std::string> Mismatches;  // values that a class has no fields for
};

/// What belongs to a player who has signed in: himself, the market, his things, offers, channels, modes of battle.
class PracticeAccount {
 public:
  static constexpr EntityId User = 10;

  PracticeAccount(ServerClient& client, const std::string& login);
  void Unshare();  // the user last

  std::vector<std::string> Mismatches;

 private:
  void Share(EntityId id, const char* text, NamedComponents components);
  void ShareUser(const std::string& login);
  void ShareMarket();
  void ShareBelongings();
  void ShareStore();
  void ShareChat();
  void ShareModes();

  ServerClient& client;
  std::vector<EntityId> shared;
};

}  // namespace game
