/*
 * Keeps the store's display in step with the promotion data on the current user and on offers.
 * Handlers react when components are added, changed or removed and push the result on: factors
 * into offers, times into the signs, text into labels, icon and marks into the indicators. Views
 * may be built before or after the data arrives, so the handlers for signs, label text and icons
 * react to both sides and look up the other one. The signs row that they fill is built at the end,
 * as a part of the store's money page.
 */
#include "menus/store/offers/offer_badges.h"

#include "account/login/steam_session.h"
#include "framework/system.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/card_frame.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/store_indicator.h"
#include "menus/store/store_screen.h"
#include "model/user/current_user.h"
#include "services/config/language_setting.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"

namespace game {

namespace {

// Matches the current user's entity only. OfferQuantity can also sit on an offer, so a plain
// NodeWith would match both.
template <class T>
struct UserWith : Node {
  Has<CurrentUserComponent> User;
  Has<T> Its;
};
using IndicatorNode = NodeWith<StoreIndicator>;
using OfferNode = NodeWith<OfferMultipliers>;

/// Updates multipliers, badges and marks when a promotion changes. The promotion of an offer has priority over the
/// user's promotion.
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
    On<&OfferBadgeSystem::ShowSigns>();
    On<&OfferBadgeSystem::HideSigns>();
    On<&OfferBadgeSystem::SetKeyedText>();
    On<&OfferBadgeSystem::ClearText>();
    On<&OfferBadgeSystem::SelectIndicatorIcon>();
    On<&OfferBadgeSystem::DeselectIndicatorIcon>();
    On<&OfferBadgeSystem::SetIndicatorMarks>();
    On<&OfferBadgeSystem::ResetIndicatorMarks>();
  }

  void CopyMultipliers(AnyOf<ComponentAddedEvent, PromotionChangedEvent>, PromotionNode& promotion,
                       All<NodeList<OfferNode>> offers) {
    UpdateAll(promotion, offers, nullptr);
  }
  // The promotion can still be found on its entity while this runs, so it is passed as `ending`
  // and Update can ignore it.
  void ResetMultipliers(ComponentRemovedEvent&, PromotionNode& promotion, All<NodeList<OfferNode>> offers) {
    UpdateAll(promotion, offers, &*promotion.Its);
  }
  // An offer that arrives after the promotion gets its factors here, because CopyMultipliers has
  // already run by then.
  void CopyOrResetMultipliers(ComponentAddedEvent&, OfferNode& offer) { Update(offer, nullptr); }

  // Also runs when a sign is added, so that a sign built during a promotion starts in the right
  // state. The promotion is looked up because a sign's event does not carry it.
  void ShowSigns(
      AnyOf<When<ComponentAddedEvent, UserWith<OfferQuantity>>, When<PromotionChangedEvent, UserWith<OfferQuantity>>,
            When<ComponentAddedEvent, NodeWith<ReducedPriceBadge>>,
            When<ComponentAddedEvent, NodeWith<MultipleAmountMark>>,
            When<ComponentAddedEvent, NodeWith<ComingPromotionBadge>>>) {
    const OfferQuantity* promotion = OfUser();
    Show(promotion ? *promotion : None());
  }
  // A lookup could still find the promotion that is being removed, so an empty one is shown
  // instead.
  void HideSigns(ComponentRemovedEvent&, UserWith<OfferQuantity>&) { Show(None()); }

  void SetKeyedText(ComponentAddedEvent&, AnyOf<TextsNode, NodeWith<PromotionLabel>>, All<Optional<TextsNode>> user) {
    if (!user || user->Its->IsHidden || user->Its->Texts.Tables.empty()) return Write("");
    const KeyedTextTables& texts = user->Its->Texts;
    // The second table is requested only if it exists and Steam is initialized. With a single
    // table the flag is false for desktop players, too.
    Write(texts.Get(LanguageSetting::Current(), texts.Tables.size() > 1 && SteamManager::Initialized()));
  }
  void ClearText(ComponentRemovedEvent&, TextsNode&) { Write(""); }

  void SelectIndicatorIcon(ComponentAddedEvent&, AnyOf<IconNode, IndicatorNode>, All<Optional<IconNode>> user,
                           All<NodeList<IndicatorNode>> indicators) {
    for (IndicatorNode& indicator : indicators)
      indicator.Its->Select(user ? user->Its->Key : "", static_cast<bool>(user));
  }
  // The component that is going away still supplies its key, and `false` ends the selection.
  void DeselectIndicatorIcon(ComponentRemovedEvent&, IconNode& user, All<NodeList<IndicatorNode>> indicators) {
    for (IndicatorNode& indicator : indicators) indicator.Its->Select(user.Its->Key, false);
  }

  // While the user has news, exactly one mark is set: MarkC if the news is urgent, otherwise
  // MarkA.
  void SetIndicatorMarks(AnyOf<When<ComponentAddedEvent, NewsNode>, When<HomeScreenShownEvent, Node>>,
                         All<NewsNode> user) {
    SetMarks(!user->Its->IsUrgent, user->Its->IsUrgent);
  }
  void ResetIndicatorMarks(ComponentRemovedEvent&, NewsNode&) { SetMarks(false, false); }

 private:
  // Null if the user has no promotion. UpdateAll and Update compare this address to recognize the
  // user's promotion, so a copy would not do.
  static const OfferQuantity* OfUser() {
    const auto* user = NodesOfType<UserWith<OfferQuantity>>().First();
    return user ? &*user->Its : nullptr;
  }
  // Stands for "no promotion": Active is false and both factors are 1, so IsReduced and IsMultiple
  // return false. The value has to be Unset because Show passes it to the badges in any case.
  static OfferQuantity None() {
    OfferQuantity none;
    none.Value = {ValueBadge::Unset};
    return none;
  }

  void UpdateAll(const PromotionNode& promotion, const NodeList<OfferNode>& offers, const OfferQuantity* ending) {
    for (OfferNode& offer : offers) {
      // A promotion on an offer concerns that offer alone, while the user's promotion concerns the
      // whole list.
      if (offer.Entity == promotion.Entity || &*promotion.Its == OfUser()) Update(offer, ending);
    }
  }

  // Takes the offer's own promotion, or else the user's, and leaves out the one that is ending. If
  // an offer's own amount factor of 2 ends while the user's is 1.5, the offer gets 1.5. If the
  // user's promotion ends and the offer has none of its own, both factors return to 1.
  void Update(OfferNode& offer, const OfferQuantity* ending) {
    const OfferQuantity* promotion = offer.Entity->TryGetComponentOf<OfferQuantity>();
    if (!promotion || promotion == ending) promotion = OfUser();
    offer.Its->Factors.Reset();
    // The second test is needed when the user's promotion ends, because OfUser still returns it
    // then.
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
      // An active promotion is left out because its time is an end, not a start. This badge is not
      // deactivated like the reduced one but gets Unset.
      const bool isShown = !promotion.Active && (view.Its->Always || !SteamManager::Initialized());
      view.Its->Badge->SetValue(isShown ? promotion.Value.Seconds : ValueBadge::Unset);
    }
  }

  static void Write(std::string_view text) {
    for (auto& view : NodesOfType<NodeWith<PromotionLabel>>()) view.Its->Label->SetContent(text);
  }

  // The indicators share these flags, so both are written before the first indicator refreshes.
  static void SetMarks(bool markA, bool markC) {
    StoreIndicator::Flags().MarkA = markA;
    StoreIndicator::Flags().MarkC = markC;
    for (IndicatorNode& indicator : NodesOfType<IndicatorNode>()) indicator.Its->Refresh();
  }
};
INSTALL("StoreInstaller.Install", 10, OfferBadgeSystem);

Ref<ValueBadge> AddBadge(GameObject& line, std::string_view name, std::string_view caption) {
  return Ui::Add<ValueBadge>(line, name, [&](ValueBadge& badge) {
    GameObject& object = *badge.GetGameObject();
    BoxLayout::Line(object);
    Ui::Label(object, "Caption", caption)->SetLineBreaks(false);
    badge.Text = CardFrame::AddTime(object);
  });
}

void BuildSigns(MenuScene& scene) { PromotionSigns::Build(StoreScreen::Page(scene, StoreTab::Money)); }
MENU_PART(605, BuildSigns);

}  // namespace

Ref<GameObject> PromotionSigns::Build(GameObject& parent) {
  return Ui::Row(parent, "Promotion", [](GameObject& object) {
    MoneyPage().Signs.Place(object);
    const Ref<HorizontalLayoutGroup> line = BoxLayout::Line(object);
    line->SetSpacing(Gap::Edge);
    // The sign components need an entity, so the object gets one before they are added.
    Ui::OwnEntity(object);
    object.AddComponent<ReducedPriceBadge>()->Badge = AddBadge(object, "Reduced", "store.reduced");
    object.AddComponent<MultipleAmountMark>()->Mark = Ui::Label(object, "Multiple", "store.multiple")->GetGameObject();
    object.AddComponent<ComingPromotionBadge>()->Badge = AddBadge(object, "Coming", "store.coming");
    object.AddComponent<PromotionLabel>()->Label = Ui::Heading(object, "Text");
  });
}

REGISTER(PromotionTextsComponent);

}  // namespace game
