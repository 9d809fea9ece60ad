#include "menus/store/offers/offer_badges.h"

#include <algorithm>

#include "account/login/steam_session.h"
#include "framework/system.h"
#include "menus/store/offers/offer_views.h"
#include "menus/store/payment/purchase_events.h"
#include "menus/store/store_catalogue.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "services/application/language_setting.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"

namespace game {

namespace {

template <class T>
struct UserWith : Node {
  Has<CurrentUserComponent> User;
  Has<T> Its;
};
using IndicatorNode = NodeWith<StoreIndicator>;
using OfferNode = NodeWith<OfferMultipliers>;

/// Keeps multipliers, badges and marks in step with the promotions: an offer's own, or else the user's.
class OfferBadgeSystem : public EntityLookup {
 public:
  using PromotionNode = NodeWith<OfferQuantity>;
  using TextsNode = UserWith<PromotionTextsComponent>;
  using IconNode = UserWith<StoreIconComponent>;
  using NewsNode = UserWith<StoreNewsComponent>;

  OfferBadgeSystem() {
    On<&OfferBadgeSystem::CopyMultipliers>();
    On<&OfferBadgeSystem::ResetMultipliers>();
    On<&OfferBadgeSystem::CopyOrResetMultipliers>();
    On<&OfferBadgeSystem::ShowSigns<UserWith<OfferQuantity>>>();
    On<&OfferBadgeSystem::ShowSigns<NodeWith<ReducedPriceBadge>>>();
    On<&OfferBadgeSystem::ShowSigns<NodeWith<MultipleAmountMark>>>();
    On<&OfferBadgeSystem::ShowSigns<NodeWith<ComingPromotionBadge>>>();
    On<&OfferBadgeSystem::HideSigns>();
    On<&OfferBadgeSystem::SetKeyedText<TextsNode>>();
    On<&OfferBadgeSystem::SetKeyedText<NodeWith<PromotionLabel>>>();
    On<&OfferBadgeSystem::ClearText>();
    On<&OfferBadgeSystem::SelectIndicatorIcon<IconNode>>();
    On<&OfferBadgeSystem::SelectIndicatorIcon<IndicatorNode>>();
    On<&OfferBadgeSystem::DeselectIndicatorIcon>();
    On<&OfferBadgeSystem::SetIndicatorMarks<ComponentAddedEvent, NewsNode>>();
    On<&OfferBadgeSystem::SetIndicatorMarks<HomeScreenShownEvent, Node>>();
    On<&OfferBadgeSystem::ResetIndicatorMarks>();
  }

  void CopyMultipliers(ComponentAddedEvent&, PromotionNode& promotion, All<NodeList<OfferNode>> offers) {
    UpdateAll(promotion, offers, nullptr);
  }
  void ResetMultipliers(ComponentRemovedEvent&, PromotionNode& promotion, All<NodeList<OfferNode>> offers) {
    UpdateAll(promotion, offers, &*promotion.Its);
  }
  void CopyOrResetMultipliers(ComponentAddedEvent&, OfferNode& offer) { Update(offer, nullptr); }

  template <class N>
  void ShowSigns(ComponentAddedEvent&, N&) {
    const OfferQuantity* promotion = OfUser();
    Show(promotion ? *promotion : None());
  }
  void HideSigns(ComponentRemovedEvent&, UserWith<OfferQuantity>&) { Show(None()); }

  template <class N>
  void SetKeyedText(ComponentAddedEvent&, N&, All<Optional<TextsNode>> user) {
    if (!user || user->Its->IsHidden || user->Its->Texts.Tables.empty()) return Write("");
    const KeyedTextTables& texts = user->Its->Texts;
    Write(texts.Get(LanguageSetting::Current(), texts.Tables.size() > 1 && SteamManager::Initialized()));
  }
  void ClearText(ComponentRemovedEvent&, TextsNode&) { Write(""); }

  template <class N>
  void SelectIndicatorIcon(ComponentAddedEvent&, N&, All<Optional<IconNode>> user,
                           All<NodeList<IndicatorNode>> indicators) {
    for (IndicatorNode& indicator : indicators)
      indicator.Its->Select(user ? user->Its->Key : "", static_cast<bool>(user));
  }
  void DeselectIndicatorIcon(ComponentRemovedEvent&, IconNode& user, All<NodeList<IndicatorNode>> indicators) {
    for (IndicatorNode& indicator : indicators) indicator.Its->Select(user.Its->Key, false);
  }

  template <class E, class N>
  void SetIndicatorMarks(E&, N&, All<NewsNode> user) {
    SetMarks(!user->Its->IsUrgent, user->Its->IsUrgent);
  }
  void ResetIndicatorMarks(ComponentRemovedEvent&, NewsNode&) { SetMarks(false, false); }

 private:
  static const OfferQuantity* OfUser() {
    const auto* user = NodesOfType<UserWith<OfferQuantity>>().First();
    return user ? &*user->Its : nullptr;
  }
  static OfferQuantity None() {
    OfferQuantity none;
    none.Value = {ValueBadge::Unset};
    return none;
  }

  void UpdateAll(const PromotionNode& promotion, const NodeList<OfferNode>& offers, const OfferQuantity* ending) {
    for (OfferNode& offer : offers) {
      if (offer.Entity == promotion.Entity || &*promotion.Its == OfUser()) Update(offer, ending);
    }
  }

  void Update(OfferNode& offer, const OfferQuantity* ending) {
    const OfferQuantity* promotion = offer.Entity->TryGetComponentOf<OfferQuantity>();
    if (!promotion || promotion == ending) promotion = OfUser();
    offer.Its->Factors.Reset();
    if (promotion && promotion != ending) offer.Its->Factors = {promotion->PriceFactor, promotion->AmountFactor};
    ScheduleEventOfTypeOnNode<OfferMultipliersChangedEvent>(offer);
  }

  static void Show(const OfferQuantity& promotion) {
    for (auto& view : NodesOfType<NodeWith<ReducedPriceBadge>>()) {
      view.Its->Badge->SetValue(promotion.Value.Seconds);
      UiExt::SetActive(*view.Its->Badge, promotion.IsReduced());
    }
    for (auto& view : NodesOfType<NodeWith<MultipleAmountMark>>()) view.Its->Mark->SetActive(promotion.IsMultiple());
    for (auto& view : NodesOfType<NodeWith<ComingPromotionBadge>>()) {
      const bool isShown = !promotion.Active && (view.Its->Always || !SteamManager::Initialized());
      view.Its->Badge->SetValue(isShown ? promotion.Value.Seconds : ValueBadge::Unset);
    }
  }

  static void Write(std::string_view text) {
    for (auto& view : NodesOfType<NodeWith<PromotionLabel>>()) view.Its->Label->SetContent(text);
  }

  static void SetMarks(bool markA, bool markC) {
    StoreIndicator::Flags().MarkA = markA;
    StoreIndicator::Flags().MarkC = markC;
    for (IndicatorNode& indicator : NodesOfType<IndicatorNode>()) indicator.Its->Refresh();
  }
};
INSTALL("StoreInstaller.Install", 10, OfferBadgeSystem);

class StoreFlagsSystem : public EntityLookup {
 public:
  using ModeNode = NodeWith<StoreModeComponent>;
  struct LevelNode : UserWith<StoreLevelComponent> {
    Has<LevelComponent> Level;
  };

  StoreFlagsSystem() {
    On<&StoreFlagsSystem::CheckLevel<ComponentAddedEvent, IndicatorNode>>();
    On<&StoreFlagsSystem::CheckLevel<ComponentAddedEvent, LevelNode>>();
    On<&StoreFlagsSystem::CheckLevel<LevelChangedEvent, LevelNode>>();
    On<&StoreFlagsSystem::ForgetLevel>();
    On<&StoreFlagsSystem::ModeOn>();
    On<&StoreFlagsSystem::ModeOff>();
    On<&StoreFlagsSystem::AnswerTotal>();
    On<&StoreFlagsSystem::Forward>();
    On<&StoreFlagsSystem::ReportVisit>();
  }

  template <class E, class N>
  void CheckLevel(E&, N&, All<LevelNode> user, All<NodeList<IndicatorNode>> indicators) {
    std::int32_t required = 0;
    if (!TryParseInt32(user->Its->Required, required))
      return Logger->Warn("No level for the store: " + user->Its->Required);
    for (IndicatorNode& indicator : indicators)
      indicator.Its->Set(&StoreIndicator::State::Enabled, user->Level->Level >= required);
  }
  void ForgetLevel(ComponentRemovedEvent&, LevelNode&) { StoreIndicator::Flags().Enabled = true; }

  void ModeOn(ComponentAddedEvent&, ModeNode&) { StoreIndicator::Flags().MarkB = true; }
  void ModeOff(ComponentRemovedEvent&, ModeNode&, All<NodeList<ModeNode>> modes) {
    StoreIndicator::Flags().MarkB = modes.size() > 1;
  }

  void Forward(StoreFlagsForwardEvent&) {
    Logger->Write(LogLevel::Debug, "The store is filled anew");
    StoreRefresh();
  }

  void AnswerTotal(TotalAmountQuery& query, NodeWith<OfferAmount>& offer) {
    query.Total = OfferRules::ShownTotal(*offer.Entity);
  }

  void ReportVisit(ScreenEvent& event, All<NodeWith<CurrentUserComponent>> user) {
    using enum ScreenCode;
    constexpr std::array store{StoreFeatured, StoreVariants, StoreContainers, StoreMoney, StoreExchange};
    visit.Wanted = std::ranges::count(store, ScreenCode(event.Code)) > 0;
    visit.Apply(*user->Entity);
  }

 private:
  StoreStateRecord visit;
};
INSTALL("StoreInstaller.Install", 1, StoreFlagsSystem);

Ref<ValueBadge> AddBadge(GameObject& parent, std::string_view name) {
  return Ui::Add<ValueBadge>(parent, name,
                             [](ValueBadge& badge) { badge.Text = Ui::Label(*badge.GetGameObject(), "Text"); });
}

void BuildIndicator(MenuScene& scene) { StoreIndicator::Build(*scene.Panels); }
MENU_PART(600, BuildIndicator);

}  // namespace

Ref<StoreIndicator> StoreIndicator::Build(GameObject& parent) {
  const Ref<GameObject> row = Ui::Row(parent, "StoreMarks", [](GameObject& object) {
    Ui::Place(object, {0.5f, 1}, {0, -70}, {600, 20});
    Ui::OwnEntity(object);
    const Ref<StoreIndicator> indicator = object.AddComponent<StoreIndicator>();
    indicator->MarkAObject = Ui::Label(object, "News", "store.news")->GetGameObject();
    indicator->MarkCObject = Ui::Label(object, "Urgent", "store.urgent")->GetGameObject();
    indicator->IconImage = Ui::Add<Image>(object, "Icon", [](Image& icon) { icon.RaycastTarget = false; });
    object.AddComponent<ReducedPriceBadge>()->Badge = AddBadge(object, "Reduced");
    object.AddComponent<ComingPromotionBadge>()->Badge = AddBadge(object, "Coming");
    object.AddComponent<MultipleAmountMark>()->Mark = Ui::Label(object, "Multiple", "store.multiple")->GetGameObject();
    object.AddComponent<PromotionLabel>()->Label = Ui::Label(object, "Promotion");
  });
  return row->GetComponent<StoreIndicator>();
}

StoreIndicator::State& StoreIndicator::Flags() {
  static PerRun<State> flags;
  return flags;
}

void StoreIndicator::Set(bool State::*flag, bool value) const {
  Flags().*flag = value;
  Refresh();
}

void StoreIndicator::Select(std::string_view key, bool on) const {
  const auto icon = on ? std::ranges::find(Icons, key, &StoreIndicatorIcon::Key) : Icons.end();
  if (icon != Icons.end()) IconImage->SetSprite(icon->Sprite);
  Set(&State::IconOn, icon != Icons.end());
}

void StoreIndicator::Refresh() const {
  if (!MarkAObject || !MarkCObject || !IconImage) return;
  const State& flags = Flags();
  const bool showsMarks = flags.Enabled && !flags.IconOn;
  UiExt::SetActive(*IconImage, flags.IconOn);
  MarkCObject->SetActive(showsMarks && flags.MarkC);
  MarkAObject->SetActive(showsMarks && flags.MarkA && !flags.MarkC);
}

void StoreStateRecord::Apply(IEntity& entity) {
  if (std::exchange(Applied, Wanted) == Wanted) return;
  if (Wanted) {
    StartTime = GameTime::Now();
    EngineAccess::SendEvent(StateOnEvent(), entity);
  } else {
    Debug::Log(FormatText("The store was open for {0} s", ElapsedSeconds()));
    EngineAccess::SendEvent(StateOffEvent(), entity);
  }
}

REGISTER(PromotionTextsComponent);
REGISTER(StoreIconComponent);
REGISTER(StoreNewsComponent);
REGISTER(StoreLevelComponent);
REGISTER(StoreModeComponent);
REGISTER(StateOnEvent);
REGISTER(StateOffEvent);

}  // namespace game
