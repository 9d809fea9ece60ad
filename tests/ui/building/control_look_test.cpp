/*
 * Checks how a control's look follows its state: hovered, disabled, chosen as a tab, locked, or
 * part of a toggle group. The tests change the control, let the world run a frame or two so that
 * the look can react, and then read colours, alpha and child objects.
 */
#include "ui/building/control_look.h"

#include "ui/buttons/toggles.h"
#include "ui/looks/ui_surface.h"
#include "ui/widget_world.h"

namespace {

// The bar may not exist at all, so a missing child counts as no bar, as does a hidden one.
bool HasBar(const Ref<Component>& control) {
  const Ref<Transform> bar = control->GetTransform()->Find("ChosenBar");
  return bar && IsShown(bar);
}

TEST(ControlLook, ShowsTheStateOfAButton) {
  WidgetWorld world;
  Ref<GameObject> page;
  const Ref<Button> button = world.Make({200, 50}, [&](GameObject& object) {
    // The page is made beside the button, not inside it, so hiding it does not hide the button.
    page = Ui::Hidden(*object.GetTransform()->Parent()->GetGameObject(), "Page");
    return Ui::AddButton(object, "Button");
  });
  const auto look = button->GetComponent<ControlLook>();
  const auto surface = button->GetComponent<Image>();
  const auto words = button->GetComponentInChildren<Text>();
  EXPECT_EQ(surface->Color(), UiSurface::Raised);

  MoveTo(button);
  world.Frames(2);
  EXPECT_EQ(surface->Color(), UiSurface::Hovered);
  surface->SetColor(UiSurface::Foe);  // set by other code while the pointer is over the button
  MovePointer(1, 1);
  world.Frames(2);
  // Leaving the button must not restore the old colour over one that other code has set in the
  // meantime.
  EXPECT_EQ(surface->Color(), UiSurface::Foe);

  button->SetInteractable(false);
  world.Frame();
  EXPECT_EQ(button->GetComponent<CanvasGroup>()->Alpha, ControlLook::Faint);
  look->IsTab = true;
  look->Pages = {page};
  world.Frame();
  EXPECT_EQ(words->Color(), UiSurface::QuietText);
  EXPECT_FALSE(HasBar(button));
  // The button is still not interactable here, so the alpha of 1 below comes from the open page.
  page->SetActive(true);
  world.Frame();
  EXPECT_TRUE(HasBar(button));
  EXPECT_EQ(words->Color(), UiSurface::Text);
  EXPECT_EQ(button->GetComponent<CanvasGroup>()->Alpha, 1) << "a chosen tab is not faint";

  look->IsLocked = true;
  world.Frame();
  // The page is still open, so the lock wins over the chosen state for the text colour.
  EXPECT_EQ(words->Color(), UiSurface::QuietText);
  EXPECT_TRUE(IsShown(button->GetTransform()->Find("Lock")));
}

TEST(ControlLook, AToggleInAGroupShowsABarAndNoSwitch) {
  WidgetWorld world;
  world.SetText("settingsOn", "On");
  const Ref<Toggle> toggle = world.Make({400, 50}, [](GameObject& object) {
    object.AddComponent<ToggleGroup>();
    return Ui::Checkbox(object, "Toggle", {}, true);
  });
  EXPECT_THAT(TextsIn(toggle), testing::Contains("On"));
  EXPECT_FALSE(HasBar(toggle));

  // Being below a ToggleGroup is not enough: the look changes once the toggle is assigned to it.
  toggle->SetGroup(toggle->GetComponentInParent<ToggleGroup>());
  world.Frames(2);
  EXPECT_THAT(TextsIn(toggle), testing::Not(testing::Contains("On")));
  EXPECT_TRUE(HasBar(toggle));
}

}  // namespace
