/*
 * Turns the count panel of an item stats panel into a centred buy button that sends
 * `PurchasableEntryBuyEvent`, then attaches the texts for store entries to the panel's object.
 */
#include "menus/upgrades/stats/stats_panel_texts.h"

#include "menus/upgrades/stats/item_stats_panel.h"
#include "platform/ui/text.h"
#include "ui/buttons/send_on_click.h"
#include "ui/looks/ui_surface.h"

namespace game {

Ref<StatsPanelTexts> StatsPanelTexts::AddTo(ItemStatsPanel& panel) {
  // `CountPanel` must already be set on the panel.
  GameObject& price = *panel.CountPanel->GetGameObject();
  UiSurface::Control(price)->SetColor(UiSurface::Main);
  panel.CountPanel->Text->SetColor(UiSurface::TextOnMain);
  panel.CountPanel->Text->SetAlignment(TextAnchor::MiddleCenter);
  SendOnClick<PurchasableEntryBuyEvent>(price);
  return panel.GetGameObject()->AddComponent<StatsPanelTexts>();
}

}  // namespace game
