#pragma once

#include "app/practice/practice_player.h"
#include "framework/install.h"

namespace game {

struct IdLookupTables;

/// Gives each player a desk of this class, in its .cpp. Desks have their turn by number.
#define PRACTICE_DESK(Number, Class)                                       \
  static const ::game::PracticeDesk::Line INSTALL_NAME(desk, __COUNTER__)( \
      Number, [](::game::PracticePlayer& player) -> ::game::PracticeDesk* { return new Class(player); })

/// One topic of the menu on the practice server: what it shares with a player, and which of his requests it answers.
class PracticeDesk {
 public:
  using Targets = std::vector<EntityPointer>;
  struct Line {
    Line(int number, PracticeDesk* (*make)(PracticePlayer&));
  };
  static std::vector<std::unique_ptr<PracticeDesk>> OpenAll(PracticePlayer& player);

  explicit PracticeDesk(PracticePlayer& player) : Player(player), Client(player.Client) {}
  virtual ~PracticeDesk() = default;

  virtual void Greet() {}  // when he has connected, before the lobby
  virtual void ShareAccount() {}     // when he has signed in; with Player.Share
  virtual void OnAccountShared() {}  // before he is told that the lobby is ready
  virtual void OnBattleFought(const IdLookupTables& result) {}  // when he is in the lobby again
  virtual void OnCommand(INetCommand& command) {}
  void OnEvent(EcsEvent& event, const Targets& targets);

 protected:
  template <class E>
  void Answer(std::function<void(E& event, const Targets& targets)> answer) {
    answers.push_back([answer](EcsEvent& event, const Targets& targets) {
      if (auto* wanted = dynamic_cast<E*>(&event)) answer(*wanted, targets);
    });
  }

  /// A component or event: `Make<PointsComponent>([](auto& points) { points.Value = 1200; })`.
  template <class T>
  static std::shared_ptr<T> Make(const std::function<void(T&)>& fill = {}) {
    auto made = std::make_shared<T>();
    if (fill) fill(*made);
    return made;
  }

  PracticePlayer& Player;
  ServerClient& Client;

 private:
  std::vector<std::function<void(EcsEvent&, const Targets&)>> answers;
};

}  // namespace game
