/*
 * Opens crates from the player's stock and hands out one free crate. Three events lead to `Open`,
 * which uses up the containers, books coins, a paint and module points, and then tells the game
 * and the season how much was opened. A single container lists its contents in the event, several
 * show them as cards that vanish once seen. The gift moves from an offer to an end note, and the
 * kept `Belongings` make sure that it is given only once.
 */
#include <algorithm>

#include "menus/items/item_use.h"
#include "menus/rewards/item_grid.h"
#include "menus/store/offers/offer_details.h"
#include "menus/store/offers/offer_panel.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/module_components.h"
#include "practice/practice_items.h"
#include "practice/practice_season.h"

namespace game {
namespace {

/// Opens the player's crates, and gives each player a free one.
class ContainerDesk : public PracticeDesk {
 public:
  explicit ContainerDesk(PracticePlayer& player) : PracticeDesk(player) {
    // The first two events name the owned item, so its id is translated to that of the market
    // item, which `Open` expects. The third already names the container.
    AnswerAbout<OpenContainerEvent>([this](auto&, EntityId owned) { Open(PracticeStock::MarketOf(owned), All); });
    AnswerAbout<UnitRecord>([this](auto& use, EntityId owned) { Open(PracticeStock::MarketOf(owned), use.Value); });
    AnswerAbout<OfferUsedEvent>([this](auto&, EntityId container) { Open(container, All); });
    Answer<ShownItemAttachEvent>([this](auto&, auto&) { OfferGift(); });
    Answer<ShownItemNotifyEvent>([this](auto&, auto&) { GiveGift(); });
    Answer<GridItemSeenEvent>([this](auto&, const Targets& targets) {
      for (const EntityPointer& card : targets) {
        // The event can name other grid items too, so only ids from the range of the cards are
        // removed.
        if (card->Id() >= FirstCard && card->Id() < FirstCard + MostCards) Client.Unshare(card->Id());
      }
    });
  }

  void ShareAccount() override {
    belongings = Player.Kept<PracticeStock::Belongings>();
    // Shares the end note again after a login, which stops `OfferGift` from offering a second
    // crate.
    if (belongings->HasGift) EndGift();
  }

 private:
  // Stands for the whole stock: `Open` lowers it to the quantity that the player has.
  static constexpr std::int64_t All = std::numeric_limits<std::int32_t>::max();
  static constexpr int CoinsOfCrate = 50;
  static constexpr EntityId FirstCard = 720, MostCards = 80;

  /// Opens crates. Each gives coins and points. The first one also gives a paint, if the player doesn't own it. The
  /// contents of several crates appear as cards.
  void Open(EntityId container, std::int64_t wanted) {
    PracticeStock& stock = PracticeStock::Of(Player);
    const PracticeItem* item = PracticeItem::Find(container);
    const ServerEntity* owned = item && item->Kind == PracticeItem::Container ? stock.Owned(container) : nullptr;
    if (!owned) return;
    const auto count =
        static_cast<int>(std::min<std::int64_t>(wanted, owned->GetComponentOf<OwnedQuantityComponent>().Quantity));
    // The wanted number comes from an event and can be 0 or negative, in which case nothing is
    // used up.
    if (count < 1) return;
    stock.UseUp(container, count);
    auto rewards = Make<RewardsReceivedEvent>();
    // Checks ownership before giving, so the paint comes once, however many containers are opened
    // together.
    if (!stock.Owned(PracticeStock::Forest)) rewards->Items.push_back(stock.Give(PracticeStock::Forest, 1));
    // One container can hold several crates, and everything below is counted in crates. Two
    // containers with 5 crates each make 10 crates and 500 coins.
    const int crates = count * item->Crates;
    rewards->Items.push_back({PracticeStock::Coins, crates * CoinsOfCrate});
    Player.ChangeBalance({.Coins = crates * CoinsOfCrate});
    const int points = crates * PracticeStock::ModulePointsOfCrate;
    if (count > 1) {
      // Runs while the list holds only the paint and the coins, because the points get one card
      // for all modules together.
      for (const RewardItem& item : rewards->Items) {
        const ServerEntity& shown = Client.Get(item.EntityId);
        ShowCard(EntityLooks::NameOf(shown), EntityLooks::IconOf(shown), item.Count);
      }
      ShowCard(Words("Points for each module"), "modules", points);
      rewards->Items.clear();  // the event still ends the opening
    }
    for (const PracticeItem& module : PracticeItem::All()) {
      if (module.Kind != PracticeItem::Module) continue;
      const EntityId data = PracticeStock::DataOf(module.Id);
      // The points are added for each module in both cases; only the list in the event depends on
      // the count.
      Client.Change<ProgressPointsComponent>(Client.Get(data), [=](auto& progress) { progress.Points += points; });
      if (count == 1) rewards->Items.push_back({data, points});
    }
    TellUser(rewards);
    // Passes crates and not containers, so one container with 5 crates advances the task by 5.
    PracticeSeason::Of(Player).OnCratesOpened(crates);
  }
  /// Shares a card with a reward. The card stays until the player has seen it.
  void ShowCard(const std::string& name, const std::string& iconKey, int count) {
    // Takes the lowest free id from 720 to 799. If all 80 are in use, only the card is left out;
    // the reward itself is booked by `Open`.
    EntityId id = FirstCard;
    while (Client.Find(id)) ++id;
    if (id >= FirstCard + MostCards) return;  // the player hasn't looked at the earlier cards
    Player.Share(id, "card of a reward",
                 {Make<ItemTextComponent>(
                      [&](auto& text) { text.Name = count > 1 ? FormatText("{0} +{1}", name, count) : name; }),
                  Make<IconKeyComponent>([&](auto& icon) { icon.Key = iconKey; }),
                  Make<GridItemOrder>([&](auto& order) { order.Time = static_cast<float>(id); }),
                  Make<GridItemTiming>([](auto& timing) { timing.Stagger = 0.2f; }), Make<GridItemMarker>()});
  }

  /// Offers a free crate, whichever item the game asks about.
  void OfferGift() {
    // Does nothing while the offer is open or after the crate was taken, so repeated questions are
    // harmless.
    if (Client.Find(PracticeStock::Gift) || Client.Find(PracticeStock::GiftTaken)) return;
    Player.Share(PracticeStock::Gift, "offer for an item",
                 {Make<OfferAmountComponent>([](auto& offer) { offer.Amount = 1; }),
                  Make<OfferLookComponent>([this](auto& look) {
                    const PracticeItem& crate = PracticeItem::Get(PracticeStock::Crate);
                    look.Name = Words(crate.Name), look.IconKey = crate.Icon;
                  })});
  }
  void GiveGift() {
    // Without an open offer there is no crate to give, and the game only gets a notice.
    if (!Client.Find(PracticeStock::Gift)) return TellUser(Make<NoticeShowEvent>());
    Client.Unshare(PracticeStock::Gift);
    // Recorded before the crate is given. The offer is already gone at this point, so a second
    // request ends above.
    belongings->HasGift = true;
    PracticeStock::Of(Player).Give(PracticeStock::Crate, 1);
    EndGift();
  }
  void EndGift() {
    Player.Share(PracticeStock::GiftTaken, "end of an offer",
                 {Make<DetailsMessageComponent>([this](auto& note) { note.Message = Words("The crate is yours"); })});
  }

  std::shared_ptr<PracticeStock::Belongings> belongings;
};
PRACTICE_DESK(4, ContainerDesk);

}  // namespace
}  // namespace game
