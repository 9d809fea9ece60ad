/*
 * Shows a badge for an optional entry state in several modes and checks which child is visible,
 * what the tooltip says and how often the toggles report a change.
 */
#include "menus/stages/status_badge_view.h"

#include "menus/items/item_model_provider.h"
#include "menus/navigation/navigation_world.h"
#include "menus/stages/list_entry_state.h"
#include "model/items/item_components.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

class StatusBadges : public testing::Test, protected NavigationWorld {};

TEST_F(StatusBadges, ABadgeShowsOnePartAndATooltip) {
  ServiceRegistry::Instance().Register(std::make_shared<ItemModelProvider>());
  // The odd capitals show the tooltip's own casing: a capital first letter, accents included, and
  // the rest small. Mode 5 leaves the item's text as it is.
  SetText("statusGems", "édelSTEINE");
  SetText("statusCredits", "credits");
  SetText("statusEmpty", "Empty");
  const IdAmount item{With(Of<ItemTextComponent>("big CRATE")).Id(), 1};
  auto view = Spawn(StatusBadgePrefab())->GetComponent<StatusBadgeView>();
  const struct {
    std::optional<ListEntryState> State;
    int Mode;
    const char *Part, *Text;
  } cases[] = {{{}, 0, "Plain", "Empty"},
               {ListEntryState{.CountB = 1200}, 1, "NotableChoice", "Édelsteine: 1200"},
               {ListEntryState{.CountA = 2}, 2, "Quiet", "Credits: 2"},
               {ListEntryState{.RefA = item}, 2, "Notable", "Big crate"},
               {ListEntryState{.RefB = item}, 5, "", "big CRATE"}};
  for (auto& [state, mode, part, text] : cases) {
    view->Show(state, mode);
    // An empty part name, as in mode 5, matches no child, so the whole badge must be hidden.
    for (auto& child : view->GetTransform()->Children()) EXPECT_EQ(IsShown(child), child->Name() == part) << text;
    EXPECT_EQ(view->GetComponent<TooltipSource>()->Text, text);
  }
  // A missing state is accepted in mode 0 but not in mode 1.
  EXPECT_THROW(view->Show({}, 1), NullReferenceError);

  std::vector<bool> told;
  view->Mode = StatusBadgeView::Plain;
  view->BindToggles([&](auto&, bool isOn) { told.push_back(isOn); });
  view->ToggleB->SetIsOn(true);
  // The first Show switches the toggle off and reports it; the repeat changes nothing and must
  // stay silent.
  for (int i = 0; i < 2; ++i) view->Show(cases[1].State, 1);
  EXPECT_THAT(told, ElementsAre(true, false));
}

}  // namespace
}  // namespace game
