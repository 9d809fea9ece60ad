#include "extras/menus/items/confirm_counts_dialog.h"

#include "menus/items/item_world.h"
#include "ui/tutorial/tutorial_overlay.h"

using namespace game;

namespace {

using namespace test;

class ConfirmCounts : public ItemTest {};

TEST_F(ConfirmCounts, CountsCanBeConfirmedOrChangedAgain) {
  auto overlay = Make([](GameObject& object) {
    BuildTutorialOverlay(object);
    return object.GetComponent<TutorialOverlay>();
  });
  auto dialog = Make(&ConfirmCountsDialog::Build);
  dialog->GetGameObject()->AddComponent<EntityBehaviour>()->AttachEntity(Entity("Exchange"));
  dialog->HintKey = {"items.take"};
  dialog->HintButton = Ui::AddButton(*Canvas, "Again")->GetGameObject();
  dialog->HintButton->GetTransform()->SetAsFirstSibling();
  dialog->Show(5, 7);
  Run(0.5f);
  EXPECT_THAT(ShownTexts(dialog), ElementsAre("You give 5", "You get 7", "Confirm", "Cancel"));
  ClickOn("Body/Confirm");
  EXPECT_THAT(Requests(), ElementsAre("CountsConfirmedEvent, Exchange"));

  dialog->Show(5, 7);
  Run(0.5f);
  ClickOn(dialog->GetTransform()->Find("Body/Cancel")->GetGameObject());
  EXPECT_TRUE(overlay->IsShown);
  ClickOn(dialog->HintButton);
  EXPECT_FALSE(overlay->IsShown);
}

}  // namespace
