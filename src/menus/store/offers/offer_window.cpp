/*
 * Puts a button on the home screen that opens a panel with a set of offers, and binds that button
 * anew whenever the panel opens or closes. The panel has a different parent than the button, so it
 * does not vanish with the button's object; OnDisable closes it. Open and Close mirror each other:
 * they take and leave the back override, tell HomeOffer, switch the panel and bind the other
 * click.
 */
#include "menus/store/offers/offer_window.h"

#include "menus/navigation/home_areas.h"
#include "menus/store/card_frame.h"
#include "menus/store/offers/home_offer.h"
#include "menus/store/offers/offer_list.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/back_override.h"

namespace game {

namespace {

/// Blocks clicks outside of a window, except clicks on the button `Reachable`.
class ClickShield : public Image {
 public:
  Ref<Button> Reachable;
  FIELDS(Image, Reachable)

  bool Raycast(const Vector2& point, const Ref<Camera>& camera) const override {
    // Over the rectangle of the button the shield reports no hit, so the click goes on to what
    // lies behind it. The rectangle counts, not the visible shape of the button.
    return !RectTransformUtility::RectangleContainsScreenPoint(Reachable->GetComponent<RectTransform>(), point,
                                                               camera) &&
           Image::Raycast(point, camera);
  }
};

/// Adds a ClickShield that blocks clicks instead of the window's shade.
void AddShield(GameObject& window, const Ref<Button>& reachable) {
  const Ref<Image> shade = window.GetTransform()->Find("Shade")->GetComponent<Image>();
  // Otherwise the shade itself would catch the clicks that the shield lets through.
  shade->RaycastTarget = false;
  const Ref<ClickShield> shield = Ui::Add<ClickShield>(*shade->GetGameObject(), "Shield");
  shield->SetColor(Color::Clear);
  shield->Reachable = reachable;
}

}  // namespace

Ref<OfferWindow> OfferWindow::Build(GameObject& parent, GameObject& popups) {
  return Ui::Add<OfferWindow>(parent, "OfferWindow", [&](OfferWindow& window) {
    GameObject& object = *window.GetGameObject();
    Ui::OwnEntity(object);
    // Has to exist before the panel is built, because the panel's builder gives it the text to
    // write to.
    window.Countdown = object.AddComponent<OfferCountdown>();
    window.Panel = HomeOffer::AddWindow(popups, "OfferSet", "store.set", [&](GameObject& panel) {
      window.Countdown->Text = CardFrame::AddTime(panel);
      window.TripleMark = Ui::HiddenLabel(panel, "Triple", "store.triple")->GetGameObject();
      Ui::Label(panel, "Note", "store.setNote");
      window.Details = Ui::HiddenLabel(panel, "Details", "store.setDetails")->GetGameObject();
      Ui::OwnEntity(panel);
      Ui::MakeMain(EntityEvents::AddButton<OfferListOpenStoreTabEvent>(panel, "Store", "store.toStore"));
      Ui::AddButton(panel, "Close", "store.close")->OnClick.Wire(Ref(&window), &OfferWindow::Close);
    });
    window.Button = HomeScreen::AsActivity(Ui::AddButton(object, "Open", "store.set"), "special");
    HomeScreen::FitSlot(object, window.Button->GetGameObject(), 56);
    AddShield(*window.Panel, window.Button);  // the button still works, to show the details
    window.HideButton();
  });
}

void OfferWindow::Open() {
  BackOverride::Take(this, &OfferWindow::Close);
  HomeOffer::TellShown();
  Panel->SetActive(true);
  BindDetailsButton();
}

void OfferWindow::Close() {
  // Close can be called from the button in the panel, from the back override and from OnDisable.
  // This check keeps a second call from leaving the override and telling HomeOffer again.
  if (!Panel->ActiveSelf()) return;
  BackOverride::Leave(*this);
  HomeOffer::TellHidden();
  Panel->SetActive(false);
  BindOpenButton();
}

void OfferWindow::BindOpenButton() {
  Button->OnClick.RemoveAllListeners();
  // RemoveAllListeners removes listeners added at run time, but not wired ones. The first wired
  // one is switched off, so that a click does not run it besides Open.
  if (Button->OnClick.WiredCount() > 0) Button->OnClick.SetWired(0, false);
  Button->OnClick.AddListener(this, &OfferWindow::Open);
}

void OfferWindow::BindDetailsButton() {
  Button->OnClick.RemoveAllListeners();
  Button->OnClick.AddListener(this, &OfferWindow::ShowDetails);
}

void OfferWindow::OnDisable() {
  // Close comes before HideButton because it still binds the button. The checks are for a scene
  // that is being torn down, where either object may already be gone.
  if (Panel) Close();
  if (Button) HideButton();
  Set = nullptr;
}

REGISTER(OfferSetComponent);
REGISTER(OfferLinkEvent);

}  // namespace game
