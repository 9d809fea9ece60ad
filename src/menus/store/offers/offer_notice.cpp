/*
 * Presents offers on the home screen in a popup that asks the player to buy or decline. New offers
 * and the slot itself schedule a due event, and its handler picks one offer that has not been
 * shown, or tries again later while something else is in the way. WasShown on the offer carries
 * the state: it is set when the popup opens and reset if the home screen closes before an answer.
 * The slot's panel starts the purchase, and the popup only reports the choice.
 */
#include "menus/store/offers/offer_notice.h"

#include "framework/system.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/payment/purchase_popup.h"
#include "menus/store/store_panel.h"
#include "model/user/current_user.h"
#include "services/boot/engine_access.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/numbers/number_text.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_questions.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {

namespace {

struct OfferNoticeDueEvent : EcsEvent {};

class OfferNoticeSystem : public EntityLookup {
 public:
  struct OfferNode : Node {
    Has<OfferNoticeComponent> Notice;
    Has<OfferPrice> Price;
  };
  using SlotNode = NodeWith<OfferNoticeSlot>;
  using TutorialSteps = All<NodeList<NodeWith<TutorialStepTrigger>>>;

  OfferNoticeSystem() {
    On<&OfferNoticeSystem::Announce>();
    On<&OfferNoticeSystem::Show>();
    On<&OfferNoticeSystem::LoseOffer>();
  }

  /// Shows the notice later, when all components of the offer have arrived.
  void Announce(ComponentAddedEvent&, AnyOf<OfferNode, SlotNode>, All<SlotNode> slot) {
    // Each new offer schedules its own event, and each event shows at most one notice. Several
    // offers therefore appear one after another, through the retries in Show.
    NewEventOfType<OfferNoticeDueEvent>().AttachNode(*slot).ScheduleDelayed(0);
  }

  void Show(OfferNoticeDueEvent&, SlotNode& home, All<NodeList<OfferNode>> offers, TutorialSteps steps) {
    OfferNoticePopup& popup = *home.Its->Popup;
    const auto offer =
        std::find_if(offers.begin(), offers.end(), [](OfferNode& node) { return !node.Notice->WasShown; });
    if (offer == offers.end()) return;
    const bool isTutorialNear =  // a tutorial runs or is about to start
        TutorialRunningQueryEvent::Ask() ||
        std::any_of(steps.begin(), steps.end(), [](auto& step) { return step.Its->IsInvoking(); });
    if (popup.IsActiveAndEnabled() || PurchasePopup::IsUnderWay() || isTutorialNear) {
      // The event is spent, so a new one is scheduled to ask again after the pause. WasShown is
      // still false, and the offer stays a candidate.
      NewEventOfType<OfferNoticeDueEvent>().AttachNode(home).ScheduleDelayed(PurchasePopup::Pause);
      return;
    }
    if (BackOverride::IsTaken()) return;  // one window is enough: the notice waits until the home screen opens again
    (*offer).Notice->WasShown = true;
    auto buy = [panel = home.Its->GetComponent<PlainStorePanel>(), goods = (*offer).Entity->Share()] {
      // The offer may have ended while the popup was open. The shared pointer keeps the object
      // valid, and IsAlive tells whether it can still be bought.
      if (panel->Popup && goods->IsAlive()) panel->OpenPurchase(*goods);
    };
    // The first action belongs to declining and is empty, since closing is all that is needed. The
    // second one starts the purchase.
    popup.Show(*(*offer).Entity, nullptr, buy);
  }

  void LoseOffer(ComponentRemovedEvent&, OfferNode& offer, All<SlotNode> slot) {
    const Ref<OfferNoticePopup>& popup = slot->Its->Popup;
    // Closes the popup the way a refusal does, so no purchase starts. A popup for another offer is
    // left alone.
    if (popup && popup->IsOpen() && popup->Offer.get() == offer.Entity) popup->CloseFirst();
  }
};
INSTALL("StoreInstaller.Install", 500, OfferNoticeSystem);

void BuildOfferNotice(MenuScene& scene) { OfferNoticeSlot::Build(scene.Screen(ScreenState::Home), *scene.Popups); }
MENU_PART(590, BuildOfferNotice);  // behind the purchase popup

}  // namespace

Ref<OfferNoticePopup> OfferNoticePopup::Build(GameObject& parent) {
  return StoreDialog::Build<OfferNoticePopup>(parent, "OfferNotice", [](OfferNoticePopup& popup, GameObject& frame) {
    Ui::OwnEntity(frame);
    frame.AddComponent<TutorialInterruption>();
    popup.AmountColour = StoreColour(UiSurface::Gems);
    Ui::Title(frame, "Title", "store.offerForYou");
    popup.TitleText = Ui::Heading(frame, "Offer");
    popup.AmountText = Ui::Label(frame, "Amount");
    Ui::MakeMain(Ui::Action(frame, "Buy", "store.buy", Ref(&popup), &OfferNoticePopup::CloseSecond));
    Ui::Action(frame, "Cancel", "store.notNow", Ref(&popup), &OfferNoticePopup::CloseFirst);
  });
}

void OfferNoticePopup::Show(IEntity& offer, Action first, Action second) {
  // While the popup is open, going back counts as declining.
  BackOverride::Take(this, &OfferNoticePopup::CloseFirst);
  OnCloseFirst = std::move(first);
  OnCloseSecond = std::move(second);
  Appear();
  TitleText->SetContent(PurchasePopup::DescribeOffer(offer));
  // Clears the amount of an earlier offer. The text stays empty until SetAmount is called.
  AmountText->SetContent("");
  Offer = offer.Share();
  EngineAccess::NewEventOfType<OfferNoticeShownEvent>().Attach(CurrentUser::Entity()).Attach(offer).Schedule();
}

void OfferNoticePopup::SetAmount(std::int64_t amount) const {
  AmountText->SetContent(FormatText(AmountFormat.Text(), Coloured(AmountColour, NumberText::FormatLong(amount))));
}

Ref<OfferNoticeSlot> OfferNoticeSlot::Build(GameObject& parent, GameObject& popups) {
  return Ui::Add<OfferNoticeSlot>(parent, "OfferNotices", [&](OfferNoticeSlot& slot) {
    Ui::OwnEntity(*slot.GetGameObject());
    // Show fetches this panel from the slot's object to open the purchase, so it must be on the
    // same object as the slot.
    slot.GetGameObject()->AddComponent<PlainStorePanel>();
    slot.Popup = OfferNoticePopup::Build(popups);
  });
}

void OfferNoticeSlot::OnDisable() {
  if (!Popup || !Popup->IsOpen()) return;
  // The player has not answered, so the notice appears again with the home screen.
  if (auto* notice = Popup->Offer->TryGetComponentOf<OfferNoticeComponent>()) notice->WasShown = false;
  Popup->CloseFirst();
}

REGISTER(OfferNoticeComponent);

}  // namespace game
