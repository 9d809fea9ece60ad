/*
 * Writes prices, adds the full price to a reduced one and colours them by what the user can pay.
 * Enabled labels stand in Registry. When the user's node appears or a balance changes, the system
 * below calls RefreshAll, and each registered label rebuilds its text and colour from its stored
 * Total and Amount. The row and the pair at the end pass their numbers on to such labels.
 */
#include "ui/numbers/prices.h"

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/text.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_text.h"

namespace game {
namespace {

class AmountLabelRefreshSystem : public EntityLookup {
 public:
  // Asks for both balances, because a label may read either one, depending on its CurrencyKind.
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<PrimaryBalanceComponent> Primary;
    Has<SecondaryBalanceComponent> Secondary;
  };

  AmountLabelRefreshSystem() {
    OnLate<&AmountLabelRefreshSystem::RepaintForUser>();  // late, because CurrentUser must be set first
    On<&AmountLabelRefreshSystem::Repaint>();
  }

  void RepaintForUser(ComponentAddedEvent&, UserNode&) { AmountLabel::RefreshAll(); }
  void Repaint(BalanceChangedEvent&, UserNode&) { AmountLabel::RefreshAll(); }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, AmountLabelRefreshSystem);

}  // namespace

PerRun<OrderedSet<Ref<AmountLabel>>> AmountLabel::Registry;

std::string UsualPrice(std::string_view price) {
  return FormatText(" <size={0}>{1}</size>", TextSize::Note, FormatText(Localization::Get("priceUsual"), price));
}

// The fraction is scaled to percent and keeps at most one decimal: 0.25 gives "-25%".
std::string DiscountText(float fraction) { return FormatText(Culture::Current(), "-{0:0.#}%", fraction * 100); }

// Disabled labels leave the set and miss balance changes, but Set still refreshes them directly.
void AmountLabel::OnEnable() { Registry->Add(Ref<AmountLabel>(this)); }
void AmountLabel::OnDisable() { Registry->Remove(Ref<AmountLabel>(this)); }

void AmountLabel::Set(std::int32_t total, std::int32_t amount) {
  Total = total;
  Amount = amount;
  Refresh();
}

void AmountLabel::Refresh() {
  // Looked up on first use and then kept, so a label without an assigned Text works too.
  if (!Text) Text = GetComponent<platform::Text>();
  std::string text = NumberText::FormatInt(Amount);
  // A Total of 0 means that there is no full price to show. With Total 100 and Amount 80, the 100
  // follows the 80.
  if (Amount < Total && Total > 0) text += UsualPrice(NumberText::FormatInt(Total));
  Text->SetContent(text);
  // The text is already written here, so labels without a currency still show their price and keep
  // their colour.
  if (!Colorize || (CurrencyKind != Secondary && CurrencyKind != Primary)) return;

  const auto user = CurrentUser::Entity();
  if (!user) return;  // the user has signed out, but the screen is still open
  const std::int64_t balance = CurrencyKind == Primary ? PartOf<PrimaryBalanceComponent>(*user).Amount
                                                       : PartOf<SecondaryBalanceComponent>(*user).Amount;
  // A balance equal to the price counts as enough.
  Text->SetColor((balance < Amount ? ShortColor : EnoughColor).Resolve(Text->Color()));
}

void AmountLabel::RefreshAll() {
  for (const Ref<AmountLabel>& label : *Registry) label->Refresh();
}

// Does not repaint by itself: the new colours and currency show at the next Refresh or Set.
void AmountLabel::CompareWith(Currencies currency, bool isOnMain) {
  const Color enough = isOnMain ? UiSurface::TextOnMain : UiSurface::Text;
  const Color tooLittle = isOnMain ? Color::Lerp(UiSurface::Foe, UiSurface::TextOnMain, 0.5f) : UiSurface::Foe;
  auto palette = New<ColorPalette>();
  // The indexes 0 and 1 must match those in ShortColor and EnoughColor below.
  palette->Entries = {{tooLittle, 0, false, true}, {enough, 1, false, true}};
  palette->Rebuild();
  ShortColor = {palette, 0};
  EnoughColor = {palette, 1};
  CurrencyKind = currency;
}

void CountedAmountRow::Set(int number, int total, int amount) {
  Number = number;
  StoredAmount = amount;
  Amount->Set(total, amount);
  CaptionText->SetContent(FormatText("{0} {1}", CaptionKey.Text(), number));
}

void PricePairView::Set(int fullPrice, int price) {
  // Colorize has to be set before Set, which repaints at once and reads it.
  FullPriceLabel->Colorize = true;
  FullPriceLabel->Set(fullPrice, price);
  if (!PriceLabel) return;
  PriceLabel->Colorize = false;
  PriceLabel->Set(fullPrice, price);
}

}  // namespace game
