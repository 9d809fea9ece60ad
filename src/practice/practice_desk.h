#pragma once

#include "framework/install.h"
#include "framework/make.h"
#include "practice/practice_part.h"
#include "practice/practice_player.h"

namespace game {

struct IdLookupTables;

/// Gives each player a desk of this class, in its .cpp. Desks have their turn by number.
#define PRACTICE_DESK(Number, Class)                                       \
  static const ::game::PracticeDesk::Line INSTALL_NAME(desk, __COUNTER__)( \
      Number, [](::game::PracticePlayer& player) -> ::game::PracticeDesk* { return new Class(player); })

/// One topic of the menu on the practice server: what it shares with a player, and which of his requests it answers.
class PracticeDesk : public PracticePart<PracticeDesk, PracticePlayer> {
 public:
  explicit PracticeDesk(PracticePlayer& player) : Player(player), Client(player.Client) {}
  virtual ~PracticeDesk() = default;

  virtual void Greet() {}                                       // when he has connected, before the lobby
  virtual void ShareAccount() {}                                // when he has signed in; with Player.Share
  virtual void OnAccountShared() {}                             // before he is told that the lobby is ready
  virtual void OnBattleFought(const IdLookupTables& result) {}  // to its end, when he is in the lobby again
  virtual void OnCommand(INetCommand& command) {}

 protected:
  PracticePlayer& Player;
  ServerClient& Client;
};

}  // namespace game
