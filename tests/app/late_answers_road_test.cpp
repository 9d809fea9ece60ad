/*
 * Checks that the menus cope with answers that come late, in an unexpected order or not at all.
 * The fixture starts a game, delays the server with AnswerAfter, and counts or withholds events
 * with Count. The tests then press buttons at chosen moments, so the run times inside Press, Open
 * and Fill are part of what they check. Changing one of them can move an answer to the wrong side
 * of a step.
 */
#include <gmock/gmock.h>

#include "account/login/form_reply.h"
#include "account/login/sign_in.h"
#include "account/notices/request_events.h"
#include "app/game_run.h"
#include "framework/make.h"
#include "menus/account/account_page.h"
#include "menus/account/name_change.h"
#include "menus/players/friend_relations.h"
#include "menus/players/player_search.h"
#include "menus/players/target_popup.h"
#include "menus/ranking/leaderboard_rows.h"
#include "menus/rewards/item_reward_panel.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/machine/preferences.h"
#include "platform/machine/testing.h"
#include "platform/ui/input_field.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "practice/practice_player.h"

namespace game {
namespace {

using test::GameRun;
using testing::ElementsAre;

/// The practice server answers at once. Here it answers late, or never.
class LateAnswersRoad : public testing::Test {
 protected:
  // The check is not a fatal one, since the ASSERT macros cannot be used in a constructor.
  LateAnswersRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
  }

  ServerClient& Server() const { return machine.Server.Player().Client; }
  // The delay is counted in polls, at 60 for each second: 4 s become 240 polls, and 0 makes the
  // server answer at once again.
  void AnswerAfter(float seconds) { Server().Faults.DelayPolls = static_cast<int>(seconds * 60); }
  /// Counts events of class E from now on. The server ignores them if `isSilent` is set.
  template <class E>
  void Count(bool isSilent = true) {
    sent = 0;
    // The new handler wraps the one set before. After a second call, events of the earlier class
    // are therefore still counted, and still withheld if they were silent; only the count starts
    // again at 0.
    Server().OnEvent = [=, this, answer = Server().OnEvent](EcsEvent& event,
                                                            const std::vector<EntityPointer>& targets) {
      const bool isCounted = dynamic_cast<E*>(&event);
      sent += isCounted;
      if (!isCounted || !isSilent) answer(event, targets);
    };
  }
  /// Clicks at once, unlike `GameRun::Click`, which checks the screen first.
  void Press(const char* path) {
    // A fatal failure leaves only this helper, and the test goes on with its next line.
    ASSERT_TRUE(GameRun::Shown(path)) << path;
    platform::Click(GameRun::Shown(path));
    game.Run(0.2f);
  }
  // A button takes 1.2 s in all: 0.2 s in Press and 1 s here.
  void Open(std::initializer_list<const char*> buttons) {
    for (const char* button : buttons) {
      Press(button);
      game.Run(1);
    }
  }
  void Fill(const char* input, std::string_view text) {
    ASSERT_TRUE(GameRun::Shown(input)) << input;
    GameRun::Shown(input)->GetComponentInChildren<InputField>()->SetText(text);
    game.Run(0.1f);
  }
  /// Returns the visible names from top to bottom.
  static std::vector<std::string> Ranking() {
    // The height is the key, with the greatest first, because Y grows upwards on the screen. Two
    // rows at the same height would count as one.
    std::map<float, std::string, std::greater<>> names;
    for (auto& row : Object::FindObjectsOfType<OrderedEntryView>())
      names[platform::ScreenPointOf(row).Y] = row->NameText->Content();
    std::vector<std::string> sorted;
    for (auto& [height, name] : names) sorted.push_back(name);
    return sorted;
  }

  // The machine is declared before the game, which is built on it and has to be destroyed first.
  test::PracticeMachine machine;
  GameRun game{machine};
  int sent = 0;
};

TEST_F(LateAnswersRoad, SearchShowsOnlyThePlayerWithTheEnteredName) {
  Open({"Bar/Players", "People/AddFriend"});
  AnswerAfter(4);
  const auto search = [&](const char* name) {
    Fill("AddFriend/Name", name);
    Press("Name/Field/Send");
  };
  // The answer is due after 4 s. Closing and opening the window takes 2.4 s, so it arrives during
  // the run that follows.
  search("comet");
  Open({"Buttons/Close", "People/AddFriend"});
  game.Run(3);
  EXPECT_FALSE(GameRun::Shown("Result/Player")) << "the window was opened again, and its field is empty";

  search("comet");
  Open({"Buttons/Close", "People/AddFriend"});
  search("badger");
  // The answer about comet is due roughly 1.3 s after the search for badger, whose own answer
  // comes later. Looking every 0.5 s would catch the wrong player in between.
  for (int i = 0; i < 10; ++i) {
    game.Run(0.5f);
    if (GameRun::Shown("Result/Player")) EXPECT_EQ(Object::FindObjectOfType<EntryQueryPopup>()->FoundId, 802);
  }
  ASSERT_TRUE(GameRun::Shown("Result/Add"));
  AnswerAfter(0);  // the answer unlocks the button while the window is still fading out
  Count<EntryRequestEvent>(false);
  const auto add = GameRun::Shown("Result/Add");
  // The same button is clicked twice within 0.1 s, and only one request may leave.
  for (int i = 0; i < 2; ++i) {
    platform::Click(add);
    game.Run(0.1f);
  }
  game.Run(1);
  EXPECT_EQ(sent, 1);
}

TEST_F(LateAnswersRoad, FoundPlayerCanBeAskedAsSoonAsTheButtonIsVisible) {
  AnswerAfter(2);
  Open({"Bar/Players", "People/AddFriend"});
  Fill("AddFriend/Name", "badger");
  Press("Name/Field/Send");
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Result/Add") != nullptr; }, 600));
  Count<EntryRequestEvent>(false);
  Press("Result/Add");
  game.Run(3);
  EXPECT_EQ(sent, 1);
}

TEST_F(LateAnswersRoad, NewPasswordIsSavedThoughAnEarlierFormIsRefused) {
  PlayerPrefs::SetString(SignInPreferences::SavedSecret, "old");
  Open({"Bar/Settings", "Tabs/Account", "Account/ChangeMail"});
  AnswerAfter(3);
  // An address of 305 characters is refused. The refusal is due 3 s later, about 0.2 s after the
  // password was sent, when the second form is waiting for its own reply.
  Fill("MailPopup/Address", std::string(300, 'a') + "@b.cd");
  Press("Address/Field/Send");
  Open({"MailPopup/Close", "Account/ChangePassword"});
  Fill("PasswordPopup/Password", "swordfish");
  Fill("PasswordPopup/Repeat", "swordfish");
  Press("Repeat/Field/Send");
  game.Run(7);
  EXPECT_NE(PlayerPrefs::GetString(SignInPreferences::SavedSecret), "old");
  EXPECT_FALSE(GameRun::Shown("PasswordPopup"));
}

TEST_F(LateAnswersRoad, FormWaitsForTheReplyToItsLatestText) {
  Open({"Bar/Settings", "Tabs/Account", "Account/ChangeMail"});
  Fill("MailPopup/Address", "a@b.cd");
  // The server ignores the texts from here on, so the replies sent below are the only ones.
  Count<TextSubmittedEvent>();
  Press("Address/Field/Send");
  game.Run(1);
  Server().Send(Make<FormReplyEvent>(), {&machine.Server.Player().User()});  // refused
  game.Run(4);
  Press("Address/Field/Send");
  ASSERT_EQ(sent, 2);
  Server().Send(Make<BalanceChangedEvent>(), {&machine.Server.Player().User()});  // ends the wait of the button
  // About 11.4 s have passed since the first text, but only about 6 s since the second. The limit
  // of the first must not end the wait for the second.
  game.Run(6);                                                                    // more than 10 s after the first text
  EXPECT_EQ(GameRun::TextOf("Address/Field/Send"), "Sending…");
  Press("Address/Field/Send");
  EXPECT_EQ(sent, 2);
}

TEST_F(LateAnswersRoad, ButtonsCanBeUsedAgainWhenTheServerDoesNotAnswer) {
  // With a pause of 10 s the second press comes after about 9.2 s and is ignored, and the third
  // after about 11.4 s and is sent. Count has to be called before, as sent must start at 0. Escape
  // then leads back to the main menu.
  const auto pressTwice = [&](const char* button, float pause) {
    Press(button);
    game.Run(pause - 1);
    Press(button);
    EXPECT_EQ(sent, 1) << button;
    game.Run(2);
    Press(button);
    EXPECT_EQ(sent, 2) << button;
    for (int keys = 0; keys < 4 && !GameRun::Shown("Home/Play"); ++keys) {
      platform::Tap(KeyCode::Escape);
      game.Run(1);
    }
  };
  Open({"Bar/Settings", "Tabs/Account", "Account/ChangeMail"});
  Fill("MailPopup/Address", "a@b.cd");
  Count<TextSubmittedEvent>();
  pressTwice("Address/Field/Send", 10);

  Open({"Bar/Settings", "Tabs/Account", "Account/ChangeName"});
  Fill("Form/Name", "Newcomer");
  game.Run(1.5f);  // the server checks the name
  Count<OfferPurchaseEvent>();
  pressTwice("Form/Buy", 30);

  Open({"Bar/Players", "People/AddFriend"});
  Fill("AddFriend/Name", "comet");
  Count<EntryQueryTextEvent>();
  pressTwice("Name/Field/Send", 10);

  machine.Server.Player().Share(900, "prize", {Make<RewardItemComponent>([](auto& prize) { prize.Item = 106; })});
  game.Run(0.5f);
  Open({"Activities/Prizes"});
  Count<RewardTakenEvent>();
  pressTwice("ItemRewardPanel (copy)/Take", 10);
}

TEST_F(LateAnswersRoad, FriendCanBeInvitedAgainAfterTheCountdown) {
  Open({"Bar/Players", "People/Friends"});
  Count<InvitePlayersEvent>();
  Press("Actions/Invite");
  // The countdown starts with the click and disables the button although the server never answers.
  EXPECT_FALSE(GameRun::Shown("Actions/Invite")->GetComponent<Selectable>()->IsInteractable());
  game.Run(11);
  Press("Actions/Invite");
  EXPECT_EQ(sent, 2);
}

TEST_F(LateAnswersRoad, RankingShowsOnlyTheListThatWasRequestedLast) {
  Open({"Bar/Players"});
  game.Run(1);
  AnswerAfter(1);
  // The second request leaves 0.6 s after the first, while the first answer is still due after 1
  // s. Both have arrived after the run of 5 s, and the list must belong to the second.
  const auto request = [&](const char* first, const char* second) {
    Fill("People/Find", "#805");
    game.Run(2.5f);
    Press(first);
    game.Run(0.4f);
    Press(second);
    game.Run(5);
  };
  request("Find/Field/Send", "Paging/Refresh");
  EXPECT_THAT(Ranking(), ElementsAre("1. Anvil", "2. Badger", "3. Comet", "4. player", "5. Drifter", "6. Ember"));
  request("Paging/Refresh", "Find/Field/Send");
  EXPECT_THAT(Ranking(), ElementsAre("Ember"));

  Press("Find/Field/Send");
  Press("Bar/Home");  // the answer arrives after the page was opened again
  Press("Bar/Players");
  game.Run(5);
  EXPECT_THAT(Ranking(), ElementsAre("1. Anvil", "2. Badger", "3. Comet", "4. player", "5. Drifter", "6. Ember"));
}

TEST_F(LateAnswersRoad, MenuAboutAPlayerDoesNotOpenInABattle) {
  Open({"Bar/Players"});
  Count<TargetLookupEvent>();
  Press("Texts/Person");
  ASSERT_EQ(sent, 1);
  // The answer is prepared while the menu is still waiting, with the id that the request itself
  // carries, so that it would fit if it were not for the battle.
  auto answer = Make<TargetLookupAnswer>();
  answer->TargetId = CurrentUser::Required().GetComponentOf<TargetPopupRequestComponent>().TargetId;
  machine.Server.Player().EnterBattle();
  ASSERT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }));
  game.Run(5);
  Server().Send(answer, {&machine.Server.Player().User()});
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("TargetMenu (copy)"));
}

}  // namespace
}  // namespace game
