/*
 * Plays the whole game against a practice server in the same process and checks that a player who
 * waits in vain for an answer ends up at an error message. A test brings the game to some state
 * with Run and Until, which let the server take part, and then takes something away or falls
 * silent. From there Wait runs bare frames, so no answer can arrive and only time passes. Silence
 * while nothing is owed must not count as an error, which several tests check first.
 */
#include "app/start/answer_watch.h"

#include <gtest/gtest.h>

#include "app/autopilot/self_sign_in.h"
#include "app/battle_run.h"
#include "app/scenes/error_reporter.h"
#include "content/assets/asset_request.h"
#include "model/scenes/scene_request.h"
#include "platform/machine/testing.h"
#include "practice/practice_player.h"
#include "support/expected_errors.h"

namespace game {
namespace {

using test::GameRun;

class AnswerWatchRoad : public testing::Test {
 protected:
  /// Runs the game without the server, which stays connected but sends nothing.
  void Wait(float seconds) {
    for (; seconds > 0; seconds -= 0.1f) game.Runtime().Frame(0.1f);
  }
  void ExpectAnEndOfPatience() {
    // Stops 5 seconds short of the limit and then goes 5 seconds past it. The margins absorb the
    // fractions of a second that a test has already spent in silence before this call.
    Wait(AnswerWatch::Patience - 5);
    EXPECT_FALSE(ErrorReporter::Shown());
    test::ExpectErrors(2);  // the missing answer, and the end of the game
    Wait(10);
    ASSERT_TRUE(ErrorReporter::Shown());
    EXPECT_EQ(ErrorRecord::Current()->Message, "The game server does not answer.");
  }
  template <class T>
  static EntityId IdOf() {
    // Takes the first node without a check, so an entity with this component must already exist in
    // the game.
    return IEngine::NodesOfType<NodeWith<T>>()[0].Entity->Id();
  }
  ServerClient& Server() { return machine.Server.Player().Client; }

  // Declared before the game, which is built from it and has to be destroyed first.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(AnswerWatchRoad, MissingAnswerToTheSignInShowsAnError) {
  PracticeAccess::SignsInByItself() = false;
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
  Wait(2 * AnswerWatch::Patience);
  EXPECT_FALSE(ErrorReporter::Shown()) << "the player has unlimited time to sign in";
  platform::Click(GameRun::Shown("SignIn/Password"));
  // The carriage return submits the password. Only Wait runs after it, so the request stays
  // unanswered.
  platform::Type("practice\r");
  ExpectAnEndOfPatience();
}

TEST_F(AnswerWatchRoad, MissingAnswerToTheSignOutShowsAnError) {
  const auto signOut = [&] {
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && !GameRun::Shown("Login"); }));
    game.Click("Bar/SignOut");
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignOutDialog/Answers/Yes") != nullptr; }));
    game.Run(0.5f);
    platform::Click(GameRun::Shown("SignOutDialog/Answers/Yes"));
  };
  // This first round is answered because Until keeps the server going; only the second sign-out
  // meets silence.
  signOut();
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn/Password") != nullptr; }));
  EXPECT_FALSE(GameRun::Shown("SignOutScreen"));
  platform::Click(GameRun::Shown("SignIn/Password"));
  platform::Type("practice\r");
  signOut();
  Wait(0.5f);
  EXPECT_EQ(GameRun::TextOf("SignOutScreen/Caption"), "Signing out…");
  test::CheckScreen("signing-out", [&] { Wait(0.1f); });
  ExpectAnEndOfPatience();
  EXPECT_FALSE(GameRun::Shown("SignOutScreen")) << "the screen would cover the error";
}

TEST_F(AnswerWatchRoad, SignOutScreenClosesWhenABattleBegins) {
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && !GameRun::Shown("Login"); }));
  game.Click("Bar/SignOut");
  game.Run(0.5f);
  Server().Faults.DelayPolls = 60;  // the map arrives after the sign-out screen
  machine.Server.Player().EnterBattle();
  // The server does not read the sign-out request, so only the battle can close the screen.
  Server().Faults.StopReading = true;  // the server continues the battle
  platform::Click(GameRun::Shown("SignOutDialog/Answers/Yes"));
  game.Run(0.1f);
  ASSERT_TRUE(GameRun::Shown("SignOutScreen"));
  EXPECT_TRUE(game.Until([] { return !GameRun::Shown("SignOutScreen"); }, 10 * 60));
}

TEST_F(AnswerWatchRoad, MissingSessionShowsAnError) {
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") || GameRun::Shown("Home/Play"); }));
  Server().Unshare(IdOf<SessionComponent>());
  // Lets the game receive the removal before the server falls silent.
  game.Run(0.1f);
  ExpectAnEndOfPatience();
}

TEST_F(AnswerWatchRoad, MissingLobbyShowsAnError) {
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && !GameRun::Shown("Login"); }));
  Wait(2 * AnswerWatch::Patience);
  EXPECT_FALSE(ErrorReporter::Shown());
  Server().Unshare(IdOf<LobbyComponent>());
  game.Run(0.1f);
  ExpectAnEndOfPatience();
}

TEST_F(AnswerWatchRoad, MissingMapOfABattleShowsAnError) {
  test::EnterBattle(game);
  // Unlike Wait, Run keeps the server sending, as a battle needs.
  game.Run(2 * AnswerWatch::Patience);
  EXPECT_FALSE(ErrorReporter::Shown());
  // The id is looked up among the game's entities, so it must be read before the map is withdrawn.
  const EntityId map = IdOf<MapRootComponent>();
  Server().Unshare(map);
  Server().Share(map, {std::make_shared<SceneRequestComponent>()}, "map without content");
  game.Run(0.1f);
  ExpectAnEndOfPatience();
}

}  // namespace
}  // namespace game
