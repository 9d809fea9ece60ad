/*
 * Lays out a card as a grid of equally large buttons below a strip that is kept free for a
 * headline. Build prepares the grid, lets the caller add the buttons, and then styles the texts it
 * finds, so a text added after Build has to be styled by its creator. PlaceHeadline takes a child
 * out of the grid and puts it into the free strip.
 */
#include "menus/play/action_card.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/ui/grid_layout_group.h"
#include "ui/building/component_util.h"
#include "ui/looks/ui_surface.h"

namespace game {

constexpr int HeadHeight = 48;
constexpr Vector2 ButtonSize{180, 40};

void ActionCard::Build(GameObject& card, const Ui::Build& addButtons) {
  constexpr int inside = static_cast<int>(Gap::Inside);
  Ui::Fill(card);
  card.AddComponent<EntityBehaviour>();
  UiSurface::Window(card);
  const auto grid = card.AddComponent<GridLayoutGroup>();
  grid->SetPadding({inside, inside, HeadHeight, inside});
  grid->SetCellSize(ButtonSize);
  grid->SetSpacing({Gap::Small, Gap::Small});
  grid->SetConstraint(GridConstraint::FixedColumnCount);
  addButtons(card);
  for (const auto& words : card.GetComponentsInChildren<Text>(true)) {
    words->SetFontSize(TextSize::Plain);
    words->SetLineBreaks(false);  // a button has the height of one line
  }
}

void ActionCard::PlaceHeadline(GameObject& headline) {
  // Otherwise the grid would give the headline a cell like a button.
  ComponentUtil::GetOrAdd<LayoutElement>(&headline)->SetIgnoreLayout(true);
  const auto place = headline.GetComponent<RectTransform>();
  place->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, HeadHeight);
  // Only X is replaced, so the vertical placement from the line above stays. The right inset is
  // negative because it is measured from the right edge.
  place->SetOffsetMin({Gap::Inside, place->OffsetMin().Y});
  place->SetOffsetMax({-Gap::Inside, place->OffsetMax().Y});
}

}  // namespace game
