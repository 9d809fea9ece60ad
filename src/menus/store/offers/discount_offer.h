#pragma once

#include "framework/component.h"
#include "menus/store/offers/offer_countdown.h"
#include "menus/store/store_panel.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"

namespace game {

/// On an offer with a DiscountFraction: shows the offer on the home screen, with the pictures of this theme.
struct DiscountThemeComponent : PlainComponent, SharedMarker {
  std::int32_t Theme = 0;
  FIELDS(PlainComponent, Theme)
};

struct DiscountTheme {
  Ref<Sprite> Header, Second;
  std::vector<Ref<Sprite>> Others;  // one for each of the panel's ThemedImages
  RECORD(Header, Second, Others)
};

/// Shows a reduced price, and opens the purchase.
class DiscountOfferPanel : public StorePanelBase {
 public:
  Ref<Text> GoodsText, NewPriceText, OldPriceText, PercentText;
  Ref<GameObject> StrikeLine;
  Ref<Image> HeaderImage, SecondImage;
  std::vector<Ref<Image>> ThemedImages;
  std::vector<DiscountTheme> Themes;
  FIELDS(StorePanelBase, GoodsText, NewPriceText, OldPriceText, PercentText, StrikeLine, HeaderImage, SecondImage,
         ThemedImages, Themes)
  std::shared_ptr<IEntity> Offer;

  void Show(const OfferPrice& price, const DiscountFraction& discount, int theme, const Ref<PurchasePopup>& popup);
  void ShowPrice(const OfferPrice& price, const DiscountFraction& discount) const;
  void SetStrikeVisible(bool on) const;
  void ApplyTheme(int theme);  // an unknown theme changes no pictures
  void Hide() const { GetGameObject()->SetActive(false); }

  void OnDisable() override;
};

/// Shows a caption, followed by a percentage.
class LocalizedNumberLabel : public Behaviour {
 public:
  Ref<platform::Text> Text;
  LocalizedKey Caption;
  FIELDS(Behaviour, Text, Caption)

  void SetNumber(std::int32_t number) const { Text->SetContent(FormatText("{0} {1}%", Caption.Text(), number)); }
};

/// Holds the discount panel, and the button on the home screen that opens it. The object also needs an EntityBehaviour.
struct DiscountOfferSlot : Behaviour, IComponent {
  Ref<GameObject> Mark;
  Ref<OfferCountdown> Countdown;
  Ref<LocalizedNumberLabel> Percent;
  Ref<DiscountOfferPanel> Panel;
  FIELDS(Behaviour, Mark, Countdown, Percent, Panel)

  static Ref<DiscountOfferSlot> Build(GameObject& parent, GameObject& popups);
  void OnDisable() override;  // hides button and panel when the home screen closes
};

// Events from the button on the home screen and from the panel.
struct DiscountOfferShowDiscountEvent : EcsEvent {};
struct DiscountOfferOpenPurchaseEvent : EcsEvent {};

}  // namespace game
