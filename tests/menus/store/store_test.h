/*
 * Builds the entities that store tests work on, and reads or clicks what the screen makes of them.
 * Offers, payment methods and items are entities with a few components, to which a test adds more.
 * The screen helpers find their objects by path.
 */
#pragma once

#include "menus/items/item_model_provider.h"
#include "menus/items/item_text_format.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/payment/purchase_popup.h"
#include "model/items/item_components.h"
#include "support/expected_errors.h"
#include "support/screen_test.h"

namespace test {

/// Adds a signed-in player, the store's systems and the purchase popup.
class StoreTest : public ScreenTest {
 protected:
  using IEntity = game::IEntity;
  using Counts = platform::OrderedMap<game::EntityId, std::int64_t>;

  StoreTest() : ScreenTest({"StoreInstaller.Install", "PendingPurchaseSystem", "TutorialFlowSystem"}) {
    game::ServiceRegistry::Instance().Register(std::make_shared<game::ItemModelProvider>());
    World.Canvas->AddComponent<game::ItemTextFormat>();
  }

  // Gives an OfferAmount only for a count above 0, so Offer(3) has a price of 3 EUR but no amount,
  // as bundles need it.
  IEntity& Offer(double price, std::int64_t count = 0, std::int64_t bonus = 0) {
    IEntity& offer = World.Entity("offer");
    Give<game::OfferPrice>(offer, "EUR", price);
    Give<game::OfferMultipliers>(offer);
    if (count > 0) Give<game::OfferAmount>(offer, count, bonus);
    Give<game::OfferDescription>(offer, "", "Title", "Text");
    return offer;
  }
  IEntity& Method(std::string_view provider, std::string_view kind, bool excluded = false) {
    IEntity& method = World.Entity("method");
    Give<game::PaymentMethodInfo>(method, provider, kind, platform::FormatText("{0} {1}", provider, kind), excluded);
    return method;
  }
  IEntity& Item(std::string_view name) {
    IEntity& item = World.Entity("item");
    Give<game::ItemTextComponent>(item, name);
    Give<game::ItemIconComponent>(item);
    Give<game::CategoryMarker1>(item);
    return item;
  }
  // Returns a reference, so a test can change the factors in place.
  static game::PriceMultipliers& FactorsOf(IEntity& offer) {
    return offer.GetComponentOf<game::OfferMultipliers>().Factors;
  }
  static game::GameTime In(float seconds) { return game::GameTime::Now() + seconds; }

  /// Returns the first text of each visible child, separated by bars.
  static std::string Listed(std::string_view path) {
    // A bar is added only when there is text before it, so "a" and "b" give "a|b". A child without
    // a text adds nothing.
    std::string all;
    for (const auto& child : Shown(path)->GetTransform()->Children()) {
      if (const auto text = child->GetComponentInChildren<platform::Text>())
        all += (all.empty() ? "" : "|") + Plain(text->Content());
    }
    return all;
  }
  // The path must lead to a shown object with a child at this index, counted from 0. Time runs
  // before the click so that pending rows can appear, and after it so that the result can be
  // checked.
  void ClickChild(std::string_view path, int index) {
    World.Run(0.3f);
    platform::Click(Shown(path)->GetTransform()->GetChild(index)->GetGameObject());
    World.Run(0.3f);
  }
  void Back() {
    World.Menu->Back();
    World.Run(0.3f);
  }
  /// Moves the popup in front of objects that were added later.
  void Raise() { Popup->GetTransform()->Parent()->SetAsLastSibling(); }

  // Members are initialised in this order and before the constructor's body, so the player is
  // signed in before the popup is built.
  IEntity& User = SignIn();
  platform::Ref<game::PurchasePopup> Popup = Add(&game::PurchasePopup::Build);
};

}  // namespace test
