/*
 * Gives features their places on the home screen: columns placed by `HomeAreas`, and slots in them
 * that give up their room when nothing in them is shown. `MakeSlot` prepares a slot, `FitSlot`
 * also fixes the height of its content, and `ClosingSlot` then watches the children in every
 * update.
 */
#include "menus/navigation/home_areas.h"

#include <algorithm>

#include "platform/ui/button.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/component_util.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {

namespace {

/// Takes no room in its column while all its children are hidden.
class ClosingSlot : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Update() override {
    const auto shows = [](const Ref<Transform>& child) { return child->GetGameObject()->ActiveSelf(); };
    // A slot without children counts as hidden too. The children's own active state is read, so
    // hiding the whole screen does not make them count as hidden.
    GetComponent<LayoutElement>()->SetIgnoreLayout(std::ranges::none_of(GetTransform()->Children(), shows));
  }
};

}  // namespace

Ref<VerticalLayoutGroup> HomeScreen::AddColumn(GameObject& home, std::string_view name, const UiArea& place) {
  const auto column = Ui::Column(home, name)->GetComponent<VerticalLayoutGroup>();
  column->SetChildForceExpandHeight(false);
  place.Place(*column->GetGameObject());
  return column;
}

// Finds the column by its object name, so it must have been added to the home screen under exactly
// this name.
GameObject& HomeScreen::Activities(MenuScene& scene) {
  return *scene.Screen(ScreenState::Home).GetTransform()->Find("Activities")->GetGameObject();
}

GameObject& HomeScreen::Offers(MenuScene& scene) {
  return *scene.Screen(ScreenState::Home).GetTransform()->Find("Offers")->GetGameObject();
}

void HomeScreen::MakeSlot(GameObject& slot) {
  const auto column = ComponentUtil::GetOrAdd<VerticalLayoutGroup>(&slot);
  column->SetSpacing(Gap::Small);
  column->SetChildForceExpandHeight(false);
  // `ClosingSlot` uses this element in each update without checking for it.
  ComponentUtil::GetOrAdd<LayoutElement>(&slot);
  ComponentUtil::GetOrAdd<ClosingSlot>(&slot);
}

void HomeScreen::FitSlot(GameObject& slot, const Ref<GameObject>& content, float height) {
  MakeSlot(slot);
  // The height goes on the content and not on the slot, whose column layout derives its size from
  // the children that are shown.
  ComponentUtil::GetOrAdd<LayoutElement>(content)->SetPreferredHeight(height);
}

GameObject& HomeScreen::AddCards(MenuScene& scene) {
  const auto cards = AddColumn(scene.Screen(ScreenState::Home), "Cards", HomeAreas().Offers);
  // Aligned to the bottom, so a short stack sits just above the play area, which `HomeAreas` cuts
  // from the same column.
  cards->SetChildAlignment(TextAnchor::LowerLeft);
  return *cards->GetGameObject();
}

Ref<Button> HomeScreen::AsActivity(const Ref<Button>& button, std::string_view icon) {
  ButtonLook::WithIcon(button, icon)->GetComponent<HorizontalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleLeft);
  button->GetComponent<LayoutElement>()->SetPreferredHeight(56);
  return button;
}

}  // namespace game
