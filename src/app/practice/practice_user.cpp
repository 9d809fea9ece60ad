/*
 * Shares the user's own entity with his name, level and balances, and decides which tutorial he is
 * offered. That choice rests on a Guide record obtained from the player. Tutorial events and
 * fought battles change the record, and ShareAccount reads it, so a change shows when the account
 * is next shared. ShareAccount must run before those events arrive, because it sets the pointer
 * that they use.
 */
#include "app/practice/practice_desk.h"
#include "menus/account/account_page.h"
#include "menus/play/battle_search.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "tutorial/tutorial_setup.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {

namespace {

/// The player himself.
class UserDesk : public PracticeDesk {
 public:
  explicit UserDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<TutorialStepStateEvent>([this](auto& step, auto&) {
      if (step.Completed && step.StepId == LastStep) guide->EndedIn = Language();
      if (step.Completed && step.StepId == LastUpgradeStep) guide->LeadsOn = false;
    });
    Answer<TutorialIdEvent>([this](auto& tutorial, auto&) {  // who leaves one wants no other
      if (tutorial.Id == FirstTutorial) guide->LeadsOn = true;
    });
  }

  void ShareAccount() override {
    guide = Player.Kept<Guide>([&](Guide& guide) { guide.IsWanted = Player.IsNew; });
    // Has to agree with the points and thresholds below. 1200 points lie between the fourth
    // threshold, 1000, and the fifth, 2000, which is level 4; a new player with 0 points is at
    // level 1.
    const int level = Player.IsNew ? 1 : 4;
    Player.Share(
        PracticePlayer::UserId, "user",
        {std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId), Make<CurrentUserComponent>(),
         With(&NameTextComponent::Text, Player.Account->Name), Kept(&PointsComponent::Points, Player.IsNew ? 0 : 1200),
         Kept(&LevelComponent::Level, level), With(&LevelTableComponent::Thresholds, {0, 200, 500, 1000, 2000, 4000}),
         Kept(&UserProgressComponent::Value, level), Kept(&PrimaryBalanceComponent::Amount, Player.IsNew ? 200 : 5000),
         Kept(&SecondaryBalanceComponent::Amount, Player.IsNew ? 100 : 300), Kept(&SourceLevelComponent::Value, level),
         Player.Kept<SourceBalanceComponent>(), With(&SourceModeComponent::Weight, 1),
         Player.Kept<BlockListComponent>(), Make<TutorialStepNamesComponent>([&](auto& tutorials) {
           // A tutorial that was never finished counts as ended in no language, so it is offered.
           // One finished in "en" is offered again after a change to "de".
           if (guide->IsWanted && guide->EndedIn != Language()) tutorials.Names = {"tutorials/first"};
           // Comes second on purpose of precedence: if both conditions hold, the upgrades replace
           // the first tutorial.
           if (guide->LeadsOn) tutorials.Names = {"tutorials/upgrades"};
         }),
         Make<TutorialHistoryComponent>([&](auto& history) { history.HoursPlayed = guide->IsWanted ? 0 : 12; })});
  }
  // After a battle the first tutorial is no longer offered and the history shows 12 hours instead
  // of 0.
  void OnBattleFought(const IdLookupTables&) override { guide->IsWanted = false; }

 private:
  static constexpr std::int64_t FirstTutorial = 10, LastStep = 14, LastUpgradeStep = 23;

  /// The first tutorial begins anew until it was done or left. Who leaves it to change the language gets it in his own.
  struct Guide {
    bool IsWanted = false;
    std::optional<std::string> EndedIn;  // the language
    bool LeadsOn = false;                // to the modules, at his next sign-in
    RECORD(IsWanted, EndedIn, LeadsOn)
  };
  std::string Language() const {
    const auto* told = Player.Session().TryGetComponentOf<LanguageTagComponent>();
    return told ? told->Language : "";
  }

  // Takes the component from the player and supplies the value to begin with, whereas With builds
  // a new component on each call. The type of the value is not deduced, so that a plain number or
  // a list in braces converts to the type of the field.
  template <class T, class Value>
  ComponentPointer Kept(Value T::*field, std::type_identity_t<Value> first) {
    return Player.Kept<T>([&](T& component) { component.*field = std::move(first); });
  }
  template <class T, class Value>
  static ComponentPointer With(Value T::*field, std::type_identity_t<Value> value) {
    return Make<T>([&](T& component) { component.*field = std::move(value); });
  }

  std::shared_ptr<Guide> guide;
};
PRACTICE_DESK(1, UserDesk);

}  // namespace

}  // namespace game
