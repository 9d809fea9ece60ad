/*
 * Checks two parts of asking the user for something. The popup starts with its input field focused
 * and its submit button off while the field is empty. The option item reports its value through a
 * callback when it is chosen.
 */
#include "extras/ui/popups/input_popup.h"

#include "extras/ui/buttons/toggle_option_item.h"
#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class AskingForText : public ModuleTest {};

TEST_F(AskingForText, APopupReturnsItsTextAndOption) {
  const auto popup = Make([](GameObject& object) {
    object.AddComponent<CanvasGroup>();
    auto asking = object.AddComponent<InputPopup>();
    asking->InputField = Ui::Input(object, "Input");
    asking->SubmitButton = Ui::AddButton(object, "Submit");
    return asking;
  });
  EXPECT_TRUE(popup->InputField->IsFocused());
  EXPECT_FALSE(popup->SubmitButton->Interactable());

  const auto option = Make([](GameObject& object) {
    const Ref<Toggle> toggle = Ui::Checkbox(object, "Option");
    // Starts the toggle off, so that the first click turns it on.
    toggle->SetIsOn(false);
    auto item = toggle->GetGameObject()->AddComponent<ToggleOptionItem>();
    item->Label = Ui::Label(*toggle->GetGameObject(), "Label");
    return item;
  });
  std::vector<std::int64_t> chosen;
  option->OnChosen = [&](const ToggleOptionItem::Choice& choice) { chosen.push_back(choice.Value); };
  option->Setup({7, "Seven"});
  // The clicks turn the option on, off and on again. Turning it off reports nothing, and neither
  // does Setup, so 7 is reported twice.
  for (int click = 0; click < 3; ++click) ClickOn(option);
  EXPECT_EQ(option->Label->Content(), "Seven");
  EXPECT_THAT(chosen, ElementsAre(7, 7));
}

}  // namespace
