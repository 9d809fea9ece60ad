#include <algorithm>

#include "menus/account/account_page.h"
#include "model/battle/battle_search.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/items/module_components.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "practice/practice_stock.h"
#include "tutorial/threshold_trigger.h"
#include "tutorial/tutorial_queries.h"
#include "tutorial/tutorial_setup.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {

namespace {

/// Shares the user's own entity, and decides which tutorials it offers.
class UserDesk : public PracticeDesk {
 public:
  explicit UserDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<TutorialStepStateEvent>([this](auto& step, auto&) {
      Player.IsGuided = !step.Completed;
      step.Completed ? End(step.StepId) : Begin(step.StepId);
    });
    Answer<TutorialIdEvent>([this](auto& asking, auto&) {
      if (asking.Id == RewardStep) GiveReward();
    });
    AnswerAbout<TutorialItemNoticeEvent>([this](auto&, EntityId owned) { GivePoints(owned); });
    Answer<SlotMountEvent>([this](auto&, auto&) { SkipUpgrades(); });
  }

  void ShareAccount() override {
    Player.IsGuided = false;
    guide = Player.Kept<Guide>([&](Guide& guide) {
      guide.IsWanted = Player.IsNew;
      for (auto& [name, step] : Hints) {
        if (Player.IsNew) guide.Hints.push_back(step);
      }
    });
    const int level = Player.IsNew ? 1 : 4;
    const auto reached = Player.Kept<LevelComponent>([=](auto& first) { first.Level = level; });
    const auto points = Player.Kept<PointsComponent>([=](auto& first) { first.Points = At(Thresholds, level - 1); });
    Player.Share(
        PracticePlayer::UserId, "user",
        {std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId), Make<CurrentUserComponent>(),
         With(&NameTextComponent::Text, Player.Account->Name), points, reached,
         With(&LevelTableComponent::Thresholds, Thresholds), Kept(&UserProgressComponent::Value, level),
         Kept(&PrimaryBalanceComponent::Amount, Player.IsNew ? 200 : 5000),
         Kept(&SecondaryBalanceComponent::Amount, Player.IsNew ? 20 : 300), Kept(&SourceLevelComponent::Value, level),
         Player.Kept<SourceBalanceComponent>(), With(&SourceModeComponent::Weight, 1),
         Player.Kept<BlockListComponent>(), Make<TutorialStepNamesComponent>([&](auto& tutorials) {
           if (guide->IsWanted && guide->EndedIn != Language()) tutorials.Names = {"tutorials/first"};
           if (guide->IsWanted || guide->LeadsOn) tutorials.Names.push_back("tutorials/upgrades");
           if (guide->IsWanted || guide->LeadsOn || guide->LeadsToStore) tutorials.Names.push_back("tutorials/store");
           for (auto& [name, step] : Hints) {
             if (std::ranges::count(guide->Hints, step) > 0) tutorials.Names.push_back(name);
           }
         }),
         Make<TutorialHistoryComponent>([&](auto& history) { history.HoursPlayed = guide->IsWanted ? 0 : 12; })});
    if (guide->LeadsOn || (guide->LeadsToStore && !guide->IsWanted)) LeadOn();
  }
  void OnBattleFought(const IdLookupTables&) override {
    guide->IsWanted = false;
    if ((guide->LeadsOn || guide->LeadsToStore) && ++guide->Battles >= BattlesBetween) LeadOn();
  }

 private:
  static constexpr std::int64_t RewardStep = 15, LastStep = 14, LastUpgradeStep = 26, LastStoreStep = 29;
  static constexpr std::int64_t UpgradeTutorial = 20;
  /// The points at which each level begins.
  static inline const std::vector<std::int32_t> Thresholds{0, 2000, 5000, 10'000, 16'000, 25'000};
  static constexpr int BattlesBetween = 2;  // battles between two tutorials; a new sign-in starts the next one earlier

  /// Remembers the tutorials of a new player. The first tutorial restarts until the player has finished or left it.
  /// After a change of the language, it is offered once more.
  struct Guide {
    bool IsWanted = false;
    std::optional<std::string> EndedIn;         // language of the first tutorial when it ended
    bool LeadsOn = false;                       // the tutorial about modules is next
    bool LeadsToStore = false;                  // the tutorial about the store is next
    std::vector<std::int64_t> Hints;            // steps of the hints that the player has not seen
    int Battles = 0;                            // since the last tutorial
    bool HasReward = false, HasPoints = false;  // what the tutorials give, once
    RECORD(IsWanted, EndedIn, LeadsOn, LeadsToStore, Hints, Battles, HasReward, HasPoints)
  };
  static constexpr std::pair<const char*, std::int64_t> Hints[] = {
      {"tutorials/rooms", 41},       {"tutorials/looks", 51},    {"tutorials/levels", 61},
      {"tutorials/invitations", 71}, {"tutorials/launcher", 81}, {"tutorials/points", 91}};

  /// Notices when the player leaves a tutorial: the current step then begins a second time. No other tutorial follows.
  void Begin(std::int64_t step) {
    if (std::exchange(begun, step) == step) leftAt = Player.Later.Now;
  }
  void End(std::int64_t step) {
    std::erase(guide->Hints, step);
    if (step != LastStep && step != LastUpgradeStep && step != LastStoreStep) return;
    const bool wantsMore = Player.Later.Now > leftAt + 0.5;
    if (step == LastStep) guide->EndedIn = Language();
    guide->LeadsOn = step == LastStep && wantsMore;
    guide->LeadsToStore = step == LastUpgradeStep && wantsMore;
    guide->Battles = 0;
    Client.Remove<ThresholdComponent>(Player.User());
  }

  /// Gives a crate, and ends the step that shows it.
  void GiveReward() {
    const bool isFirst = !std::exchange(guide->HasReward, true);
    if (isFirst) PracticeStock::Of(Player).Give(PracticeStock::Crate, 1);
    constexpr double readingTime = 30;  // seconds; a click on "Thank you" ends the step earlier
    Player.Later.After(isFirst ? readingTime : 0, [this, isFirst] {
      TellUser(Make<TutorialAnswerEvent>([=](auto& answer) {
        answer.StepId = RewardStep;
        answer.Accepted = isFirst;
      }));
    });
  }
  /// Gives the points for the module's first upgrade.
  void GivePoints(EntityId owned) {
    const ServerEntity* module = Client.Find(owned);
    const auto* upgrades = module ? module->TryGetComponentOf<UpgradeLevelsComponent>() : nullptr;
    if (!upgrades || upgrades->Levels.empty() || std::exchange(guide->HasPoints, true)) return;
    Client.Change<ProgressPointsComponent>(
        Client.Get(PracticeStock::DataOf(PracticeStock::MarketOf(owned))), [&](auto& progress) {
          progress.Points = std::max<std::int64_t>(progress.Points, upgrades->Levels[0].Requirement);
        });
    Player.NoteStockChange();
  }
  /// Ends the tutorial about modules before it begins, because the player has already put one into a slot.
  void SkipUpgrades() {
    if (Player.IsGuided || !guide->LeadsOn) return;
    guide->LeadsOn = false;
    guide->LeadsToStore = true;
    TellUser(Make<TutorialIdEvent>([](auto& known) { known.Id = UpgradeTutorial; }));
  }

  void LeadOn() {
    Client.Mark<ThresholdComponent>(Player.User(), true, [](auto& next) { next.Value = 1; });
  }

  std::string Language() const {
    const auto* told = Player.Session().TryGetComponentOf<LanguageTagComponent>();
    return told ? told->Language : "";
  }

  template <class T, class Value>
  ComponentPointer Kept(Value T::* field, std::type_identity_t<Value> first) {
    return Player.Kept<T>([&](T& component) { component.*field = std::move(first); });
  }
  template <class T, class Value>
  static ComponentPointer With(Value T::* field, std::type_identity_t<Value> value) {
    return Make<T>([&](T& component) { component.*field = std::move(value); });
  }

  std::shared_ptr<Guide> guide;
  std::int64_t begun = 0;  // last step that has begun
  double leftAt = -1;
};
PRACTICE_DESK(1, UserDesk);

}  // namespace

}  // namespace game
