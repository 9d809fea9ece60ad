/*
 * Checks which of three localized captions a label shows, and how its graphics fade with its
 * state.
 */
#include "ui/text/state_captions.h"

#include "support/menu_world.h"

namespace game {
namespace {

struct StateCaptions : testing::Test {
  test::MenuWorld world;
};

TEST_F(StateCaptions, SetActiveReplacesTheSpecialCaption) {
  world.SetText("normal", "Join");
  world.SetText("inactive", "Full");
  world.SetText("special", "Joined");
  Ref<Image> frame;
  auto label = world
                   .Add("Label",
                        [&](GameObject& object) {
                          auto state = object.AddComponent<LocalizedStateLabel>();
                          state->Label = object.AddComponent<Text>();
                          state->Group = object.AddComponent<CanvasGroup>();
                          frame = object.Child("Frame")->AddComponent<Image>();
                          state->Graphics = {frame};
                          state->NormalCaption = {"normal"};
                          state->InactiveCaption = {"inactive"};
                          state->SpecialCaption = {"special"};
                        })
                   ->GetComponent<LocalizedStateLabel>();
  auto shown = [&] { return label->Label->Content(); };
  // Nothing has activated the label yet, so it starts with the inactive caption and its graphics
  // at alpha 0.6.
  EXPECT_EQ(shown(), "Full");
  EXPECT_EQ(frame->Color().A, 0.6f);
  label->ShowSpecial();
  // ShowNormal brings the graphics to full alpha at the latest, but it does not displace the
  // special caption. The SetActive call below does.
  label->ShowNormal();
  EXPECT_EQ(shown(), "Joined");
  EXPECT_EQ(frame->Color().A, 1);
  label->SetActive(true);
  EXPECT_EQ(shown(), "Join");
}

}  // namespace
}  // namespace game
