// A short tour of the user interface: a shop window with rows from a prefab, laid out, scrolled and clicked.

#include <gtest/gtest.h>

#include "platform/core/game_object.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"

using namespace platform;

namespace {

/// A row of the shop: a name, and a button that buys.
struct OfferRow : Behaviour {
  Ref<Text> Title;
  Ref<Button> BuyButton;
  FIELDS(Behaviour, Title, BuyButton)  // what a copy takes over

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
      o.AddComponent<Image>();  // what the pointer hits
      offer->BuyButton = o.AddComponent<Button>();
      offer->BuyButton->OnClick.Wire(offer, &OfferRow::Buy, 1);  // each copy buys its own
    });
  });
}

struct Shop {
  Ref<ScrollRect> View;
  std::vector<Ref<OfferRow>> Rows;
};

Shop OpenShop(const std::vector<std::string>& offers) {
  Shop shop;
  GameObject::Create("Events")->AddComponent<EventSystem>();  // turns input into events
  GameObject::Create("Canvas", [&](GameObject& canvas) {
    canvas.AddComponent<Canvas>();            // covers the screen
    canvas.AddComponent<GraphicRaycaster>();  // lets the pointer reach what is on it
    canvas.Child("View", [&](GameObject& view) {
      shop.View = view.AddComponent<ScrollRect>();
      view.AddComponent<Image>();
      view.AddComponent<Mask>();
      shop.View->GetRectTransform()->SetSizeDelta({300, 100});
      view.Child("List", [&](GameObject& list) {  // as high as its rows, hanging from the upper edge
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
  runtime.Frame(0.02f);  // lays out and draws

  EXPECT_EQ(shop.View->Content->Rect().Size(), Vector2(300, 160));
  EXPECT_EQ(shop.Rows[1]->BuyButton->GetRectTransform()->Rect().Height, 30) << "a row without its padding";

  Click(shop.Rows[1]->BuyButton);
  Click(shop.Rows[3]->BuyButton);  // scrolled out of view: masked, so it is not hit
  runtime.Frame(0.02f);
  EXPECT_EQ(shop.Rows[1]->Bought, 1);
  EXPECT_EQ(shop.Rows[3]->Bought, 0);

  shop.View->SetVerticalNormalizedPosition(0);  // to the bottom
  Click(shop.Rows[3]->BuyButton, 0, 2);
  runtime.Frame(0.02f);
  EXPECT_EQ(shop.Rows[3]->Bought, 2);

  shop.View->GetGameObject()->AddComponent<CanvasGroup>()->Interactable = false;  // locks everything below
  Click(shop.Rows[3]->BuyButton);
  runtime.Frame(0.02f);
  EXPECT_EQ(shop.Rows[3]->Bought, 2);
}
