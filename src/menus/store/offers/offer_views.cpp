/*
 * Fills two views of what the player pays for: a card with captions, price and amount, and a
 * receipt with rows, a total and a price. A system redraws the card when it appears and when the
 * multipliers or sale terms of the chosen offer change. It takes the captions from temporary
 * request entities and asks the offer for its amount with a query event. The receipt has no
 * system: its owner calls it directly, and ShowOffer starts it over for another offer. The prices
 * in both come from OfferRules, so they agree.
 */
#include "menus/store/offers/offer_views.h"

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/items/item_ui.h"
#include "menus/store/card_frame.h"
#include "menus/store/offers/offer_countdown.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/numbers/number_text.h"

namespace game {

namespace {

class OfferCardSystem : public EntityLookup {
 public:
  struct CardNode : Node {
    Has<OfferCardView> Card;
  };
  struct OfferNode : Node {
    Has<OfferChosenComponent> Chosen;
    Has<OfferPrice> Price;
  };
  struct RequestNode : Node {
    Has<OfferCardRequestComponent> Request;
  };

  OfferCardSystem() { On<&OfferCardSystem::Show>(); }

  // Each of the three events redraws price and amount from the current state of the offer; nothing
  // is read from the event itself.
  void Show(AnyOf<When<ComponentAddedEvent, CardNode>, When<OfferMultipliersChangedEvent, OfferNode>,
                  When<SaleTermsChangedEvent, OfferNode>>,
            All<CardNode> view, All<OfferNode> offer, All<NodeList<RequestNode>> requests) {
    const OfferCardView& card = *view->Card;
    card.SetPrice(OfferRules::ShownPrice(*offer->Entity), offer->Price->Currency);
    // A request is used up here: its texts are copied and its entity is deleted, so a later change
    // of the terms leaves the captions as they are. If there are several requests, the last one in
    // the list wins.
    for (RequestNode& request : requests) {
      card.CaptionText->SetContent(request.Request->Caption);
      card.SubCaptionText->SetContent(request.Request->SubCaption);
      DeleteEntityWithEvent(*request.Entity);
    }
    TotalAmountQuery amount;
    // The handler has to write Total before this call returns, because the next line reads it. An
    // offer without OfferAmount gets no answer from StoreFlagsSystem and keeps 0, which hides the
    // amount.
    ScheduleEventOnNode(amount, *offer);
    amount.Total > 0 ? card.SetAmount(amount.Total) : card.HideAmount();
  }
};
INSTALL("StoreInstaller.Install", 8, OfferCardSystem);

}  // namespace

Ref<OfferCardView> OfferCardView::Build(GameObject& parent) {
  const Ref<GameObject> column = Ui::Column(parent, "OfferCard", [](GameObject& object) {
    Ui::OwnEntity(object);
    const Ref<OfferCardView> card = object.AddComponent<OfferCardView>();
    BoxLayout::Stack(object, 0);
    card->CaptionText = Ui::Heading(object, "Caption");
    card->SubCaptionText = Ui::Label(object, "SubCaption");
    card->SubCaptionText->SetColor(UiSurface::QuietText);
    card->PriceText = Ui::Title(object, "Price");
    card->AmountGroup = Ui::Row(object, "Amount", [&](GameObject& line) {
      // Hidden until SetAmount has a count to show.
      line.SetActive(false);
      BoxLayout::Line(line);
      CardFrame::AddSign(line, "gem", UiSurface::Gems);
      card->AmountText = Ui::Heading(line, "Text");
    });
    card->ExtraText = Ui::HiddenLabel(object, "Extra");
    object.AddComponent<OfferCountdown>()->Text = Ui::HiddenLabel(object, "Time");
  });
  return column->GetComponent<OfferCardView>();
}

void OfferCardView::SetAmount(std::int64_t count) const {
  AmountGroup->SetActive(true);
  AmountText->SetContent(NumberText::FormatLong(count));
}

void OfferCardView::ShowExtraText(std::string_view text) const {
  UiExt::SetActive(*ExtraText, true);
  ExtraText->SetContent(text);
}

// Takes the extra text away together with the amount. SetAmount does not bring it back, so
// ShowExtraText has to be called again after this.
void OfferCardView::HideAmount() const {
  AmountGroup->SetActive(false);
  UiExt::SetActive(*ExtraText, false);
}

void CurrencyAmountView::Set(std::string_view label, std::int64_t amount) const {
  LabelText->SetContent(label);
  AmountText->SetContent(NumberText::FormatLong(amount));
}

Ref<PriceRowsList> PriceRowsList::Build(GameObject& parent) {
  const auto stack = [](GameObject& part) { BoxLayout::Stack(part, 0); };
  const Ref<GameObject> column = Ui::Column(parent, "Receipt", stack);
  const Ref<PriceRowsList> list = column->AddComponent<PriceRowsList>();
  list->RowsParent = Ui::Column(*column, "Rows", stack)->GetTransform();
  // Holds the line with the total. The rows themselves go below RowsParent, which is a sibling of
  // this group.
  list->RowsGroup = Ui::Column(*column, "Goods", stack);
  list->ExtraText = Ui::HiddenLabel(*list->RowsParent->GetGameObject(), "Extra");
  list->TotalText = CardFrame::AddFact(*list->RowsGroup, "Total", "store.total");
  list->PriceText = CardFrame::AddFact(*column, "Price", "store.price");
  list->NoteText = Ui::Label(*column, "Note");
  list->RowPrefab = Ui::Prefab<CurrencyAmountView>("ReceiptRow", [](CurrencyAmountView& row, GameObject& root) {
    BoxLayout::Line(root);
    row.LabelText = ItemUi::Caption(root, "Name");
    row.LabelText->SetColor(UiSurface::QuietText);
    row.AmountText = Ui::Label(root, "Count");
  });
  return list;
}

// Adds to the running total as well. After rows of 500 and 100 the total line shows 600; after the
// first row alone it stays hidden.
void PriceRowsList::AddRow(std::string_view name, std::int64_t count) {
  RowsGroup->SetActive(true);
  // Has to be asked before Instantiate, since the new row would be found afterwards.
  const bool isFirst = !RowsParent->GetComponentInChildren<CurrencyAmountView>();
  Instantiate(RowPrefab, RowsParent)->Set(name, count);
  Total += count;
  TotalText->SetContent(NumberText::FormatLong(Total));
  // The total is hidden while there is only one row, because both have the same number.
  UiExt::SetActive(*TotalText->GetTransform()->Parent(), !isFirst);
}

void PriceRowsList::AddAmountRow(std::int64_t count) { AddRow(Localization::Get(RowNames.At(AmountRow)), count); }

void PriceRowsList::ClearRows() {
  Total = 0;
  for (const Ref<Transform>& row : RowsParent->Children()) {
    // The extra text lives among the rows, but Build creates it only once, so it must survive. It
    // is emptied and hidden below instead.
    if (row != ExtraText->GetTransform()) SceneObjectUtil::Discard(row->GetGameObject());
  }
  RowsGroup->SetActive(false);
  UiExt::SetActive(*ExtraText, false);
  ExtraText->SetContent("");
}

void PriceRowsList::ShowExtraText(std::string_view text) const {
  UiExt::SetActive(*ExtraText, true);
  ExtraText->SetContent(text);
}

// An offer without a description, or with an empty one, leaves the extra text as it is, so the
// text of an earlier offer has to be cleared first. ShowOffer does that through ClearRows.
void PriceRowsList::ShowExtraTextOf(const IEntity& offer) const {
  const auto* description = offer.TryGetComponentOf<OfferDescription>();
  if (description && !description->Text.empty()) ShowExtraText(description->Text);
}

void PriceRowsList::ShowOffer(const IEntity& offer) {
  // Has to come first because AddRow adds to Total. Without it, showing an offer of 500 twice
  // would give two rows and a total of 1000.
  ClearRows();
  SetPrice(OfferRules::ShownPrice(offer), PartOf<OfferPrice>(offer).Currency);
  // Without an OfferAmount there is no row, and the group with the total stays hidden as ClearRows
  // has left it.
  if (offer.HasComponentOf<OfferAmount>()) AddAmountRow(OfferRules::ShownTotal(offer));
  ShowExtraTextOf(offer);
}

}  // namespace game
