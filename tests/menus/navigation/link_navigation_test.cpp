/*
 * Checks that the buttons of a shortcut panel each ask for their own kind of link. The panel is
 * built as a prefab, spawned and given a target, and the kinds are read from the events it sends.
 */
#include "menus/navigation/link_navigation.h"

#include "menus/navigation/link_kind.h"
#include "menus/navigation/navigation_world.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

class LinkNavigation : public testing::Test, protected NavigationWorld {};

TEST_F(LinkNavigation, ShortcutButtonOpensItsKind) {
  const auto texts = std::make_shared<HandMadeNode>();
  texts->Nodes.Add("shortcutPanel", std::make_shared<HandMadeNode>());
  // The texts are registered before the panel is spawned, so they exist when it starts.
  Config().Documents.Add("texts/shortcutpanel", texts);
  const auto build = [](ShortcutPanel& panel, GameObject& root) {
    GameObject& row = *Ui::Row(root, "Shortcuts");
    for (Ref<Button>* button : {&panel.FirstButton, &panel.SecondButton, &panel.ThirdButton, &panel.FourthButton})
      *button = Ui::AddButton(row, "Shortcut");
  };
  const Ref<GameObject> panel = Spawn(Ui::Prefab<ShortcutPanel>("Panel", build)->GetGameObject());
  panel->GetComponent<ShortcutPanel>()->Target = User.Share();

  std::vector<std::string_view> kinds;
  Watch<OpenLinkEvent>([&](OpenLinkEvent& event, IEntity&) { kinds.push_back(event.Kind->Name); });
  // The fourth button is built, but it is not pressed.
  for (int button : {0, 1, 2}) Push("Shortcut", button);
  EXPECT_THAT(kinds, ElementsAre("hull", "weapon", "module"));
}

}  // namespace
}  // namespace game
