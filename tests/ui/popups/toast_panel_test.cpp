/*
 * Follows a toast panel from request to closing. Show only asks for content, which appears as the
 * world runs; the panel opens once the toast's label has a text, and it closes on Hide. The last
 * part switches the panel off while a request is still pending.
 */
#include "ui/popups/toast_panel.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "support/menu_world.h"
#include "ui/entities/popup_builder.h"
#include "ui/text/text_label_adapter.h"

namespace game {
namespace {

struct Toasts : testing::Test {
  test::MenuWorld world{[](IEngineService& engine) { Installers::Run("MenuScreensInstaller.Install", engine); }};
};

TEST_F(Toasts, AToastOpensAsSoonAsItHasAText) {
  auto prefab = GameObject::Prefab("Toast", [](GameObject& object) {
    object.AddComponent<RectTransform>();
    object.AddComponent<EntityBehaviour>()->EnableScoped = true;
    object.AddComponent<PopupPanel>();
    object.AddComponent<Button>();
    auto label = object.AddComponent<TextLabelAdapter>();
    label->Primary = object.AddComponent<Text>();
  });
  auto panel = world
                   .Add("Toasts",
                        [&](GameObject& object) {
                          object.AddComponent<Animator>();
                          object.AddComponent<CanvasGroup>();
                          auto toasts = object.AddComponent<ToastPanel>();
                          toasts->ContentPrefab = prefab;
                          toasts->Parent = object.GetTransform();
                        })
                   ->GetComponent<ToastPanel>();
  auto isOpen = [&] { return panel->GetComponent<Animator>()->GetBool(ToastPanel::OpenFlag); };

  panel->Show(5, true);
  // Both requests arrive before a frame has run, so the later one wins and a single child is
  // created.
  panel->Show(7, false);
  world.Run(0.5f);
  auto toast = panel->Content;
  EXPECT_EQ(toast->GetComponent<PopupPanel>()->SubjectId, 7);
  EXPECT_EQ(panel->GetTransform()->ChildCount(), 1);
  // Having content is not enough to open; the SetText below is what does it.
  EXPECT_FALSE(isOpen());
  toast->GetComponent<TextLabelAdapter>()->SetText("You have won");
  EXPECT_TRUE(isOpen());
  toast->GetComponent<Button>()->OnClick.Invoke();
  EXPECT_EQ(world.Count("ToastClickedEvent"), 1);
  panel->Hide();
  EXPECT_FALSE(isOpen());

  panel->Show(9, true);
  // The object goes inactive before the new toast has a text, and the time that follows must not
  // leave the panel marked as open.
  panel->GetGameObject()->SetActive(false);
  world.Run(0.5f);
  EXPECT_FALSE(panel->IsOpen);
}

}  // namespace
}  // namespace game
