/*
 * Switches a card between its open and covered looks as markers come and go on its entity. The
 * handlers for covering and uncovering share Show, which sets the whole view from the card's data,
 * while the tint handlers change only the colour of the label.
 */
#include "extras/ui/cards/covered_card.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"

namespace game {
namespace {

class CardTintSystem : public EntityLookup {
 public:
  struct CardNode : Node {
    Has<CardTintView> View;
    Has<CardDataComponent> Data;
  };
  struct OpenNode : CardNode {
    Lacks<CardCoveredMarker> Open;
  };
  struct CoveredNode : CardNode {
    Has<CardCoveredMarker> Covered;
  };
  struct TintedNode : CardNode {
    Has<CardTintMarker> Tinted;
  };

  CardTintSystem() {
    On<&CardTintSystem::ShowWithLabel>();
    On<&CardTintSystem::ShowWithoutLabel>();
    On<&CardTintSystem::Uncover>();
    On<&CardTintSystem::ApplyTint>();
    On<&CardTintSystem::ClearTint>();
  }

  void ShowWithLabel(ComponentAddedEvent&, OpenNode& card) { Show(card, true); }
  void Uncover(ComponentRemovedEvent&, CoveredNode& card) {
    // Show writes to the label of an open card, so a view without a label is left alone.
    if (card.View->Label) Show(card, true);
  }
  void ShowWithoutLabel(ComponentAddedEvent&, CoveredNode& card) { Show(card, false); }
  void ApplyTint(ComponentAddedEvent&, TintedNode& card) { card.View->Label->SetColor(card.View->Tint); }
  void ClearTint(ComponentRemovedEvent&, TintedNode& card) {
    if (card.View->Label) card.View->Label->SetColor(Color::White);
  }

 private:
  static void Show(CardNode& card, bool isOpen) {
    CardTintView& view = *card.View;
    view.FirstObject->SetActive(!isOpen);
    view.SecondObject->SetActive(isOpen);
    UiExt::SetActive(view.Label, isOpen);
    view.KeyIcon->SetKey(isOpen ? card.Data->Key : card.Data->CoveredKey);
    view.Badge->SetActive(card.Entity->HasComponentOf<CardBadgeMarker>());
    ShowLevelIcon(*view.IndexIcon, card.Data->Index);
    // A covered card keeps its old text and colour in the hidden label; both are set again when it
    // opens.
    if (!isOpen) return;
    view.Label->SetContent(card.Data->Text);
    // Reads the marker again, so the colour is right whether the tint came before or after the
    // card was opened.
    view.Label->SetColor(card.Entity->HasComponentOf<CardTintMarker>() ? view.Tint : Color::White);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CardTintSystem);

}  // namespace

REGISTER(CardDataComponent);
REGISTER(CardCoveredMarker);
REGISTER(CardTintMarker);

}  // namespace game
