/*
 * Derives a list of gifts from the number of battles and the finished seasons, and keeps no state
 * itself. After a battle, CountBattle offers the prize of a milestone that was just reached, and
 * then ShareAll brings the list up to date: open milestones are shared with their new counts,
 * reached ones disappear, and finished seasons follow. The battle statistic must already include
 * the battle when CountBattle runs. Names of prizes are read from shared entities, so the market
 * has to be shared earlier.
 */
#include <algorithm>

#include "menus/lists/entity_captions.h"
#include "menus/rewards/grant_panel.h"
#include "model/items/entity_looks.h"
#include "model/items/reward_components.h"
#include "model/user/battle_statistics.h"
#include "practice/practice_items.h"
#include "practice/practice_season.h"

namespace game {
namespace {

// The position in this list also selects the prize, counted from `FirstMilestone`, and the entity
// id, counted from `FirstGift`. Each number added here needs a prize at the matching place.
constexpr int Milestones[] = {10, 25, 100};  // battles

/// Lists the gifts for a number of battles that the player has not reached yet, and those of finished seasons.
class GiftDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void OnAccountShared() override {
    // Before the season has begun, a sign-in or a new day shares nothing. CountBattle does not
    // check this.
    if (PracticeSeason::Of(Player).HasBegun()) ShareAll();
  }
  void OnNewDay() override { OnAccountShared(); }  // a season can have ended
  void OnBattleFought(const IdLookupTables&) override { CountBattle(); }
  void OnDefeat() override { CountBattle(); }

 private:
  static constexpr EntityId FirstGift = 890;
  static constexpr int Beginner = 4;  // battles after which the gifts appear

  void CountBattle() {
    for (int i = 0; i < std::ssize(Milestones); ++i) {
      // Compares for equality, so a milestone is offered at the battle that reaches it and not
      // again at later ones.
      if (Battles() == Milestones[i]) PracticeSeason::Of(Player).Offer(PracticeSeason::FirstMilestone + i);
    }
    ShareAll();
  }

  int Battles() const { return static_cast<int>(Player.User().GetComponentOf<NamedStatisticsComponent>()["battles"]); }

  void ShareAll() {
    // Holds back the finished seasons too, not just the milestones.
    if (Battles() < Beginner) return;
    for (int i = 0; i < std::ssize(Milestones); ++i) {
      // At 10 battles the entity 890 goes away, while 891 and 892 are shared again with fewer
      // battles left.
      Milestones[i] > Battles() ? ShareMilestone(i) : Client.Unshare(FirstGift + i);
    }
    const std::span<const int> finished = PracticeSeason::Of(Player).Finished();
    // The oldest season comes first. With three finished seasons, the places 0, 1 and 2 were 3, 2
    // and 1 seasons ago.
    for (int i = 0; i < std::ssize(finished); ++i)
      ShareSeason(i, finished[i], static_cast<int>(std::ssize(finished)) - i);
  }

  void ShareMilestone(int number) {
    const auto [item, count] = PracticeSeason::Prizes[PracticeSeason::FirstMilestone + number];
    const bool isModule = PracticeItem::Get(item).Kind == PracticeItem::Module;
    const int goal = Milestones[number], done = Battles();
    std::vector<ComponentPointer> gift{
        Make<GrantMarker>(), Make<GrantListComponent>([=](auto& list) { list.Items = {{item, count}}; }),
        Make<GrantTitlesComponent>([=, this](auto& titles) {
          titles.Key = "item";
          // A module takes its name from its data entity and not from its market item. Either one
          // must be shared by now, because it is looked up here.
          titles.Titles.Add(titles.Key, EntityLooks::NameOf(Client.Get(isModule ? PracticeStock::DataOf(item) : item)));
        }),
        Make<NumberComponent>([=](auto& battles) { battles.Value = done; }), Make<CostRule>([=](auto& left) {
          // With a goal of 25 and 18 battles done, 7 are left of 25.
          left.FreeCount = goal - done;
          left.CostCap = goal;
        })};
    // The last battle before the goal, such as the tenth after nine, has a caption in words.
    // Otherwise the caption names the goal, not the battles that are left.
    if (goal == done + 1) {
      gift.push_back(
          Make<CaptionTemplateComponent>([this](auto& caption) { caption.Text = Words("One more battle"); }));
      gift.push_back(Make<TextComponent>([this](auto& note) { note.Text = Words("Then look at your prizes."); }));
    } else {
      gift.push_back(Make<CaptionFormatComponent>([this](auto& caption) { caption.Format = Words("{0} battles"); }));
      gift.push_back(Make<CaptionNumberComponent>([=](auto& battles) { battles.Number = goal; }));
    }
    Player.Share(FirstGift + number, "milestone", std::move(gift));
  }

  void ShareSeason(int place, int league, int seasonsAgo) {
    const EntityId prize = PracticeSeason::Prizes[league].Item;
    std::vector<ComponentPointer> gift{Make<GrantMarker>(),
                                       Make<GrantItemComponent>([=](auto& grant) { grant.Id = prize; }),
                                       Make<GrantTierComponent>([=, this](auto& tier) {
                                         // Indexed by the league, so there must be a colour for
                                         // each entry of `Leagues`.
                                         constexpr const char* colours[] = {"#CD7F32", "#C0C0C0", "#FFD700"};
                                         tier.Tier = static_cast<std::uint8_t>(league);
                                         tier.Titles.Add(tier.Tier, Words(PracticeSeason::Leagues[league]));
                                         tier.IconKeys.Add(tier.Tier, "rank");
                                         tier.Colours.Add(tier.Tier, colours[league]);
                                       })};
    if (league + 1 == std::ssize(PracticeSeason::Leagues)) {  // the highest league also brings coins
      gift.push_back(Make<GrantExtraMarker>());
      gift.push_back(Make<IconKeyComponent>([](auto& coins) { coins.Key = "coin"; }));
    }
    if (seasonsAgo == 1) {
      gift.push_back(Make<CaptionSourceComponent>([this](auto& caption) { caption.Text = Words("Last season"); }));
    } else {
      gift.push_back(Make<CaptionFormatComponent>([this](auto& caption) { caption.Format = Words("Season {0}"); }));
      // During season 5, a season that ended three seasons ago is number 5 - 3 = 2.
      gift.push_back(Make<CaptionArgumentComponent>(
          [=, this](auto& season) { season.Argument = ToText(PracticeSeason::Of(Player).Number() - seasonsAgo); }));
    }
    // The ids of the seasons follow those of the milestones: with three milestones, the first
    // season gets 890 + 3 + 0 = 893. Another milestone moves them all by one.
    Player.Share(FirstGift + std::ssize(Milestones) + place, "finished season", std::move(gift));
  }
};
PRACTICE_DESK(14, GiftDesk);

}  // namespace
}  // namespace game
