/*
 * Keeps the flags behind the store indicators in step with the user's level and the sale mode,
 * tells how much an offer gives, and reports to the server when the player enters or leaves the
 * store. The flags are shared by all indicators, so changing one is separate from redrawing each
 * indicator. For a visit, the screen handlers only note the wanted state and schedule an event;
 * when that arrives, StoreStateRecord compares it with the last reported state and sends an event
 * only if they differ.
 */
#include "menus/store/offers/store_flags.h"

#include <algorithm>

#include "framework/system.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/offer_views.h"
#include "menus/store/offers/store_indicator.h"
#include "menus/store/store_catalogue.h"
#include "model/items/item_components.h"
#include "model/items/purchase_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "services/boot/engine_access.h"
#include "ui/menu/screen_events.h"

namespace game {

namespace {

/// To the user, after the player has entered or left the store.
struct VisitChangedEvent : EcsEvent {};

class StoreFlagsSystem : public EntityLookup {
 public:
  using ModeNode = NodeWith<StoreModeComponent>;
  using IndicatorNode = NodeWith<StoreIndicator>;
  struct LevelNode : NodeWith<StoreLevelComponent> {
    Has<CurrentUserComponent> User;
    Has<LevelComponent> Level;
  };

  StoreFlagsSystem() {
    On<&StoreFlagsSystem::CheckLevel>();
    On<&StoreFlagsSystem::ForgetLevel>();
    On<&StoreFlagsSystem::ModeOn>();
    On<&StoreFlagsSystem::ModeOff>();
    On<&StoreFlagsSystem::AnswerTotal>();
    On<&StoreFlagsSystem::Forward>();
    On<&StoreFlagsSystem::ReportVisit>();
    On<&StoreFlagsSystem::ReportEnd>();
    On<&StoreFlagsSystem::Report>();
  }

  // Runs for a new indicator, for new user data and for a new level, so it does not matter which
  // comes first. With "5" required, level 4 switches the marks off and level 5 allows them.
  void CheckLevel(AnyOf<When<ComponentAddedEvent, IndicatorNode>, When<ComponentAddedEvent, LevelNode>,
                        When<LevelChangedEvent, LevelNode>>,
                  All<LevelNode> user, All<NodeList<IndicatorNode>> indicators) {
    std::int32_t required = 0;
    // A text that is not a number leaves the flag as it was.
    if (!TryParseInt32(user->Its->Required, required))
      return Logger->Warn("The required level for the store is not a number: " + user->Its->Required);
    // Each Set writes the same shared flag; the loop is there to redraw every indicator. Without
    // indicators nothing is written, but adding one runs this check again.
    for (IndicatorNode& indicator : indicators)
      indicator.Its->Set(&StoreIndicator::State::Enabled, user->Level->Level >= required);
  }
  void ForgetLevel(ComponentRemovedEvent&, LevelNode&, All<NodeList<IndicatorNode>> indicators) {
    // Written directly, so that the flag is also reset when there is no indicator to go through.
    StoreIndicator::Flags().Enabled = true;
    for (IndicatorNode& indicator : indicators) indicator.Its->Refresh();
  }

  void ModeOn(ComponentAddedEvent&, ModeNode&) { StoreIndicator::Flags().MarkB = true; }
  void ModeOff(ComponentRemovedEvent&, ModeNode&, All<NodeList<ModeNode>> modes) {
    // Counts on the leaving node still being in the list. With two modes the size is 2 and the
    // flag stays on; when the last one leaves, it is 1 and the flag goes off.
    StoreIndicator::Flags().MarkB = modes.size() > 1;
  }

  void Forward(StoreFlagsForwardEvent&) {
    Logger->Write(LogLevel::Debug, "Refreshing the store");
    StoreRefresh();
  }

  void AnswerTotal(TotalAmountQuery& query, NodeWith<OfferAmount>& offer) {
    query.Total = OfferRules::ShownTotal(*offer.Entity);
  }

  void ReportVisit(ScreenEvent& event, All<NodeWith<CurrentUserComponent>> user) {
    using enum ScreenCode;
    constexpr std::array store{StoreFeatured, StoreVariants, StoreContainers, StoreMoney, StoreExchange};
    // Changing from one of these screens to another keeps Wanted true, so nothing is sent for it.
    visit.Wanted = std::ranges::count(store, ScreenCode(event.Code)) > 0;
    ReportLater(*user->Entity);
  }
  /// Ends the visit when the store closes, because some screens send no ScreenEvent.
  void ReportEnd(ComponentRemovedEvent&, NodeWith<OpenStore>&, All<NodeWith<CurrentUserComponent>> user) {
    visit.Wanted = false;
    ReportLater(*user->Entity);
  }
  void Report(VisitChangedEvent&, NodeWith<CurrentUserComponent>& user) { visit.Apply(*user.Entity); }

 private:
  /// Reports after the click that has changed the screen. Otherwise the clicked button would wait for an answer.
  void ReportLater(IEntity& user) { NewEventOfType<VisitChangedEvent>().Attach(user).ScheduleDelayed(0); }

  StoreStateRecord visit;
};
INSTALL("StoreInstaller.Install", 1, StoreFlagsSystem);

}  // namespace

void StoreStateRecord::Apply(IEntity& entity) {
  // Stores the new state and compares the old one with it in one step. If the player enters and
  // leaves before the scheduled event arrives, both are false again and nothing is sent.
  if (std::exchange(Applied, Wanted) == Wanted) return;
  if (Wanted) {
    // Set only on entering, since the branch for leaving measures the length of the visit from it.
    StartTime = GameTime::Now();
    EngineAccess::SendEvent(StateOnEvent(), entity);
  } else {
    Debug::Log(FormatText("The store was open for {0} s", ElapsedSeconds()));
    EngineAccess::SendEvent(StateOffEvent(), entity);
  }
}

REGISTER(StateOnEvent);
REGISTER(StateOffEvent);

}  // namespace game
