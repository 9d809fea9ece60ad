#include "menus/play/action_card.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/ui/grid_layout_group.h"
#include "ui/building/component_util.h"
#include "ui/buttons/button_look.h"
#include "ui/buttons/toggles.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

constexpr int UsualButtons = 2, HeadHeight = 48;
constexpr Vector2 ButtonSize{180, 40};

Ref<GameObject> AddCorner(GameObject& card, std::string_view name, std::string_view key, std::string_view icon,
                          void (ToggleGroupSet::*change)()) {
  const Ref<Button> corner =
      ButtonLook::IconOnly(Ui::Action(card, name, key, card.GetComponent<ToggleGroupSet>(), change), icon);
  corner->GetComponent<LayoutElement>()->SetIgnoreLayout(true);
  Ui::Place(*corner->GetGameObject(), {1, 1}, {-HeadHeight / 2, -HeadHeight / 2}, {32, 32});
  return corner->GetGameObject();
}

}  // namespace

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

  const auto rare = card.AddComponent<ToggleGroupSet>();
  addButtons(card);
  for (int i = UsualButtons; i < card.GetTransform()->ChildCount(); ++i) {
    rare->ShownObjects.push_back(card.GetTransform()->GetChild(i)->GetGameObject());
  }
  rare->ShownObjects.push_back(AddCorner(card, "Less", "navClose", "close", &ToggleGroupSet::HideAll));
  rare->HiddenObjects = {AddCorner(card, "More", "entryMore", "more", &ToggleGroupSet::ShowAll)};
  for (const Ref<GameObject>& object : rare->ShownObjects) object->SetActive(false);
}

void ActionCard::PlaceHeadline(GameObject& headline) {
  ComponentUtil::GetOrAdd<LayoutElement>(&headline)->SetIgnoreLayout(true);
  const auto place = headline.GetComponent<RectTransform>();
  place->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, HeadHeight);
  place->SetOffsetMin({Gap::Inside, place->OffsetMin().Y});
  place->SetOffsetMax({-HeadHeight, place->OffsetMax().Y});
}

}  // namespace game
