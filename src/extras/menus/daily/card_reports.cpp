/*
 * Gathers the reports of cards into one mask on the CardStateSet and announces when the mask is
 * full. After boot, the set is created first and then a card for each configured name. A report
 * goes through MarkStep, which adds its bits, replaces the card's record and checks the mask. A
 * full mask schedules CardStateCompleteEvent, which leads to the marker for present cards and,
 * half a second later, to the settled marker and an ItemCardsChangedEvent.
 */
#include "extras/menus/daily/card_reports.h"

#include "framework/needs/config.h"
#include "framework/system.h"
#include "menus/items/item_highlight.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/user_components.h"
#include "services/boot/boot_loader.h"
#include "ui/menu/screen_requests.h"

namespace game {

REGISTER(CardStepsMarker);

namespace {

/// Collects the reports of cards, and notifies the set when all expected reports have arrived.
class CardStateMaskSystem : public EntityLookup {
 public:
  static constexpr std::string_view ConfigPath = "cards", ConfigKey = "cards", NamesKey = "names";

  using SetNode = NodeWith<CardStateSet>;
  template <class Part>
  struct CardNode : Node {
    Has<CardStepsMarker> Reports;
    Has<Part> Its;
  };
  using Configured = All<NodeList<NodeWith<ConfiguredCardMarker>>>;

  CardStateMaskSystem() {
    // The numbers are bit masks, not step numbers: a price reports 3, which is bits 1 and 2
    // together. A price and an ItemHolder are thus enough for the expected mask, since 3 | 4 = 7.
    On<&CardStateMaskSystem::Report<ItemIconComponent, 1>>();
    On<&CardStateMaskSystem::Report<ItemTextComponent, 2>>();
    On<&CardStateMaskSystem::Report<PrimaryPriceComponent, 3>>();
    On<&CardStateMaskSystem::Report<ItemHolder, 4>>();
    On<&CardStateMaskSystem::ReportLink>();
    On<&CardStateMaskSystem::ReportName>();
    On<&CardStateMaskSystem::LogUnregistered>();
    On<&CardStateMaskSystem::Build>();
    On<&CardStateMaskSystem::RelayIfAny>();
    On<&CardStateMaskSystem::MarkUnlessSettled>();
    On<&CardStateMaskSystem::SettleLater>();
    On<&CardStateMaskSystem::MarkSettled>();
    On<&CardStateMaskSystem::Forward>();
  }

  template <class Part, int Bits>
  void Report(ComponentAddedEvent&, CardNode<Part>& card, All<SetNode> set) {
    MarkStep(*card.Entity, Bits, *set);
  }

  // A link stands for bits 1 and 4. If both are already set, the report is skipped, so the card
  // keeps its record and the mask is not checked again.
  void ReportLink(LinkTargetEvent&, NodeWith<CardStepsMarker>& card, All<SetNode> set) {
    if (!set->Its->HasFlags1And4()) MarkStep(*card.Entity, 5, *set);
  }

  void ReportName(LinkTargetEvent&, CardNode<NameTextComponent>& card, All<SetNode> set) {
    SetName(*card.Entity, card.Its->Text);
    // Adds no bits, but still gives the card a new record and checks the mask.
    MarkStep(*card.Entity, 0, *set);
  }

  void LogUnregistered(ItemCardEvent&, NodeWith<CardStepComponent>& card, All<SetNode> set) {
    // Compares addresses: a record made in Build is not in the set, while one made in MarkStep is.
    if (!set->Its->Contains(&*card.Its))
      Logger->Format(LogLevel::Info, "The card {0} has not reported its data yet", card.Entity->Name());
  }

  void Build(BootCompletedEvent&, Node&) {
    CreateEntity("Cards").AddComponentOf<CardStateSet>();
    for (const std::string& name : ConfiguredNames()) {
      IEntity& card = CreateEntity("Card " + name);
      SetName(card, name);
      card.AddComponentOf<ConfiguredCardMarker>();
      card.AddComponentOf<CardStepComponent>();
    }
  }

  void RelayIfAny(CardStateCompleteEvent&, SetNode& set, Configured cards) {
    if (!cards.empty()) ScheduleEventOfTypeOnNode<CardsPresentEvent>(set);
  }
  void MarkUnlessSettled(CardsPresentEvent&, SetNode& set, Configured cards) {
    // Once the set has settled, a later completion no longer adds this marker.
    if (!cards.empty() && !set.Entity->HasComponentOf<CardsSettledMarker>())
      set.Entity->AddComponentIfAbsent<CardsPresentMarker>();
  }

  void SettleLater(CardStateCompleteEvent&, SetNode& set) {
    // Each completion schedules its own delayed event, so the handlers below can run more than
    // once; the marker is then added only if absent.
    NewEventOfType<CardsSettledEvent>().AttachNode(set).ScheduleDelayed(0.5f);
  }
  void MarkSettled(CardsSettledEvent&, SetNode& set) { set.Entity->AddComponentIfAbsent<CardsSettledMarker>(); }
  void Forward(CardsSettledEvent&, SetNode& set) { ScheduleEventOfTypeOnNode<ItemCardsChangedEvent>(set); }

  static inline Injected<IConfigProvider> Config;

 private:
  static std::vector<std::string> ConfiguredNames() {
    return Config->GetConfig(ConfigPath)->Get(ConfigKey)->GetListOf<std::string>(NamesKey);
  }

  // Replaces the whole component, so a card has one name at a time and the latest one wins.
  static void SetName(IEntity& card, const std::string& name) {
    card.RemoveComponentIfPresent<CardNameComponent>();
    card.AddComponentOf<CardNameComponent>([&](auto& named) { named.Name = name; });
  }

  void MarkStep(IEntity& card, int bits, SetNode& set) {
    // The set and the card share this one record, which is what lets LogUnregistered find it by
    // address.
    auto record = std::make_shared<CardStepComponent>();
    set.Its->Add(record, bits);
    card.RemoveComponentIfPresent<CardStepComponent>();
    card.AddComponent(record);
    CheckComplete(set);
  }

  void CheckComplete(SetNode& set) {
    // Bits are never cleared here, so each report after the mask is full sends the completion
    // event again.
    if (!set.Its->IsMaskComplete()) return;
    set.Its->Done = true;
    ScheduleEventOfTypeOnNode<CardStateCompleteEvent>(set);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, CardStateMaskSystem);

}  // namespace

}  // namespace game
