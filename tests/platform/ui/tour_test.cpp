// A short tour of the user interface. A shop window has rows from a prefab, which are laid out, scrolled and clicked.

#include <gtest/gtest.h>

#include "platform/core/game_object.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"

using namespace platform;

namespace {

/// A row of the shop with a name and a button to buy.
struct OfferRow : Behaviour {
  Ref<Text> Title;
  Ref<Button> BuyButton;
  FIELDS(Behaviour, Title, BuyButton)  // these fields are copied with the row

  int Bought = 0;
  void Buy(int amount) { Bought += amount; }
};

Ref<GameObject> OfferRowPrefab() {
  return GameObject::Prefab("OfferRow", [](GameObject& row) {
    auto offer = row.AddComponent<OfferRow>();
    row.AddComponent<HorizontalLayoutGroup>()->SetPadding({10, 10, 5, 5});
    row.AddComponent<LayoutElement>()->SetPreferredHeight(40);
    row.Child("Title", [&](GameObject& o) { offer->Title = o.AddComponent<Text>(); });
    row.Child("Buy", [&](GameObject& o) {
      o.AddComponent<Image>();  // makes the button clickable
      offer->BuyButton = o.AddComponent<Button>();
      offer->BuyButton->OnClick.Wire(offer, &OfferRow::Buy, 1);  // in each copy, the button calls Buy of its own row
    });
  });
}

struct Shop {
  Ref<ScrollRect> View;
  std::vector<Ref<OfferRow>> Rows;
};

Shop OpenShop(const std::vector<std::string>& offers) {
  Shop shop;
  GameObject::Create("Events")->AddComponent<EventSystem>();  // sends input events to the controls
  GameObject::Create("Canvas", [&](GameObject& canvas) {
    canvas.AddComponent<Canvas>();            // fills the screen
    canvas.AddComponent<GraphicRaycaster>();  // lets the pointer hit the controls of the canvas
    canvas.Child("View", [&](GameObject& view) {
      shop.View = view.AddComponent<ScrollRect>();
      view.AddComponent<Image>();
      view.AddComponent<Mask>();
      shop.View->GetRectTransform()->SetSizeDelta({300, 100});
      view.Child("List", [&](GameObject& list) {  // as high as all rows together, and aligned to the top
        list.AddComponent<VerticalLayoutGroup>();
        list.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
        auto rect = list.GetComponent<RectTransform>();
        rect->SetAnchorMin({0, 1});
        rect->SetAnchorMax({1, 1});
        rect->SetPivot({0.5f, 1});
        rect->SetSizeDelta({0, 0});
        shop.View->Content = rect;
      });
    });
  });
  for (auto& offer : offers) {
    auto row = Object::Instantiate(OfferRowPrefab(), shop.View->Content)->GetComponent<OfferRow>();
    row->Title->SetContent(offer);
    shop.Rows.push_back(row);
  }
  return shop;
}

}  // namespace

TEST(UiTour, AShopSellsWhatIsClicked) {
  Runtime runtime;
  Shop shop = OpenShop({"Paint", "Shield", "Engine", "Horn"});
  runtime.Frame(0.02f);  // performs the layout and draws

  EXPECT_EQ(shop.View->Content->Rect().Size(), Vector2(300, 160));
  EXPECT_EQ(shop.Rows[1]->BuyButton->GetRectTransform()->Rect().Height, 30)
      << "the height of a row without its padding";

  Click(shop.Rows[1]->BuyButton);
  Click(shop.Rows[3]->BuyButton);  // not hit, because the mask hides rows outside the view
  runtime.Frame(0.02f);
  EXPECT_EQ(shop.Rows[1]->Bought, 1);
  EXPECT_EQ(shop.Rows[3]->Bought, 0);

  shop.View->SetVerticalNormalizedPosition(0);  // scrolls to the bottom
  Click(shop.Rows[3]->BuyButton, 0, 2);
  runtime.Frame(0.02f);
  EXPECT_EQ(shop.Rows[3]->Bought, 2);

  shop.View->GetGameObject()->AddComponent<CanvasGroup>()->Interactable = false;  // disables all controls below
  Click(shop.Rows[3]->BuyButton);
  runtime.Frame(0.02f);
  EXPECT_EQ(shop.Rows[3]->Bought, 2);
}
