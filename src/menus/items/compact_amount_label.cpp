/*
 * Shows a price, coloured by whether the balance covers it, and the full price next to it while
 * the two differ. Show stores the price and the full price in the label, and
 * BalancePriceLabelSystem relies on that: it redraws them with a new balance, and compares them
 * with the price component in each frame to notice a change.
 */
#include "menus/items/compact_amount_label.h"

#include <algorithm>

#include "framework/system.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"

namespace game {

std::string CompactAmountLabel::FormatCompact(std::int64_t amount) {
  // 9'999'999 keeps all its digits, while 10'000'000 becomes 10KK.
  return amount < 10'000'000 ? FormatNumber(amount) : FormatThousands(amount);
}

std::string CompactAmountLabel::FormatThousands(std::int64_t amount) {
  std::string suffixes;
  // The division drops the remainder, so amounts are rounded down: 12'999'999 becomes 12'999, then
  // 12, with two suffixes.
  for (; amount >= 1000; amount /= 1000) suffixes += ThousandsSuffix;
  return FormatNumber(amount) + suffixes;
}

// The colour that the graphic starts with is the one to return to when the price can be paid.
void CompactAmountLabel::Awake() { NormalColor = GetComponent<Graphic>()->Color(); }

void CompactAmountLabel::SetColor(const Color& color) {
  auto graphic = GetComponent<Graphic>();
  // The exchange stores the new colour in any case and returns the old one. The graphic changes
  // only if it still shows the old one; otherwise the next call of Show applies the new colour.
  if (graphic->Color() == std::exchange(NormalColor, color)) graphic->SetColor(color);
}

void CompactAmountLabel::Show(std::int64_t value, std::int64_t total, std::int64_t balance) {
  auto label = GetComponent<Text>();
  // A balance equal to the price is enough.
  label->SetColor(balance < value ? ShortageColor : NormalColor);
  label->SetContent(FormatCompact(value));
  Value = value;
  Total = total;
  // A total of 0 means that there is no full price. A price of 80 of 100 shows the total, and 100
  // of 100 hides it.
  SetTotalVisible(total > 0 && value != total);
  SetTotalText(FormatCompact(total));
}

void CompactAmountLabel::SetTotalVisible(bool isVisible) const {
  if (TotalObject) TotalObject->SetActive(isVisible);
}
void CompactAmountLabel::SetTotalText(std::string_view text) const {
  if (TotalText) TotalText->SetContent(text);
}

namespace {

/// Updates the prices on item cards, and colours them by the player's balance.
class BalancePriceLabelSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<PrimaryBalanceComponent> Primary;
    Has<SecondaryBalanceComponent> Secondary;
  };
  template <class Price>
  struct PricedNode : NodeWith<CompactAmountLabel> {
    Has<Price> Cost;
  };

  BalancePriceLabelSystem() {
    On<&BalancePriceLabelSystem::OnBalanceChanged>();
    On<&BalancePriceLabelSystem::OnPriceChanged<PrimaryPriceComponent, false>>();
    On<&BalancePriceLabelSystem::OnPriceChanged<SecondaryPriceComponent, true>>();
    On<&BalancePriceLabelSystem::Follow<PrimaryPriceComponent, false>>();
    On<&BalancePriceLabelSystem::Follow<SecondaryPriceComponent, true>>();
  }

  void OnBalanceChanged(BalanceChangedEvent&, UserNode& user, All<NodeList<NodeWith<CompactAmountLabel>>> labels) {
    for (auto& label : labels) label.Its->Show(label.Its->Value, label.Its->Total, Balance(user, *label.Its));
  }
  template <class Price, bool IsSecondary>
  void OnPriceChanged(ComponentAddedEvent&, PricedNode<Price>& item, All<UserNode> user) {
    // An item can have prices in both currencies, so a label takes only the price of its own.
    if (item.Its->IsSecondary == IsSecondary)
      item.Its->Show(item.Cost->Price, item.Cost->FullPrice, Balance(*user, *item.Its));
  }
  /// Polls the price, because the server changes it without an event.
  template <class Price, bool IsSecondary>
  void Follow(FrameEvent&, PricedNode<Price>& item, All<UserNode> user) {
    // The comparison avoids setting the same text again in each frame.
    if (item.Its->IsSecondary == IsSecondary &&
        (item.Its->Value != item.Cost->Price || item.Its->Total != item.Cost->FullPrice))
      item.Its->Show(item.Cost->Price, item.Cost->FullPrice, Balance(*user, *item.Its));
  }

 private:
  static std::int64_t Balance(UserNode& user, const CompactAmountLabel& label) {
    return label.IsSecondary ? user.Secondary->Amount : user.Primary->Amount;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, BalancePriceLabelSystem);

}  // namespace
}  // namespace game
