#pragma once

#include "framework/install.h"
#include "framework/make.h"
#include "practice/practice_part.h"
#include "practice/practice_player.h"
#include "practice/practice_words.h"

namespace game {

struct IdLookupTables;

/// Adds a desk of this class to each player. Use it in the desk's .cpp. Desks are called in the order of their
/// numbers.
#define PRACTICE_DESK(Number, Class)                                       \
  static const ::game::PracticeDesk::Line INSTALL_NAME(desk, __COUNTER__)( \
      Number, [](::game::PracticePlayer& player) -> ::game::PracticeDesk* { return new Class(player); })

/// Handles one topic of the menu on the practice server: shares entities with a player, and answers the player's
/// requests.
class PracticeDesk : public PracticePart<PracticeDesk, PracticePlayer> {
 public:
  explicit PracticeDesk(PracticePlayer& player) : Player(player), Client(player.Client) {}
  virtual ~PracticeDesk() = default;

  virtual bool AnswersStrangers() const { return false; }       // whether it answers clients that have not signed in
  virtual void Greet() {}                                       // the player has connected; the lobby is not shared yet
  virtual void ShareAccount() {}                                // the player has signed in
  virtual void OnAccountShared() {}                             // after ShareAccount of all desks
  virtual void OnSignOut() {}                                   // the player's entities still exist
  virtual void OnStockChanged() {}                              // the player has got, lost or mounted an item
  virtual void OnSecond() {}                                    // each second while the player is signed in
  virtual void OnNewDay() {}                                    // at midnight, if the player is signed in
  virtual void OnBattleFought(const IdLookupTables& result) {}  // the player is back in the lobby
  virtual void OnDefeat() {}                                    // the player has left a battle, which is a defeat
  virtual void OnCommand(INetCommand& command) {}

 protected:
  /// Translates a text that the player reads. Its German version is in practice_words.cpp.
  std::string Words(std::string_view text) const { return PracticeWords::Translated(Client, text); }
  /// Sends an event to the user's entity. Does nothing if the player has signed out.
  void TellUser(std::shared_ptr<EcsEvent> event) {
    if (ServerEntity* user = Client.Find(PracticePlayer::UserId)) Client.Send(std::move(event), {user});
  }
  int Today() const { return Player.Later.Today(); }
  GameTime BeginOf(int day) const { return Player.Later.In(Player.Later.UntilDay(day)); }
  GameTime Midnight() const { return BeginOf(Today() + 1); }  // the next one

  PracticePlayer& Player;
  ServerClient& Client;
};

}  // namespace game
