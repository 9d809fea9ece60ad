/*
 * Exercises a label with two sides and the view that asks for its next text. Events sent to the
 * label's entity request, clear, advance or replace the text, and both sides show it in capitals.
 * While the animator is in its turning state, a new text goes to the front alone. A group view is
 * checked along the way.
 */
#include "extras/ui/text/dual_text_label.h"

#include "extras/ui/animation/animated_group_view.h"
#include "framework/scene/entity_behaviour.h"
#include "ui/building/ui_tree.h"
#include "ui/menu_views.h"
#include "ui/popups/text_message.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct LabelRequests : SmallViews {};
struct TurningLabels : MenuViews {};

TEST_F(LabelRequests, ALabelRequestsItsNextTextOnlyOnce) {
  auto view = Make<LabelRequestView>([](auto& made, GameObject& object) {
    made.NextText = "new";
    made.Hint = Ui::Child(object, "Hint"), made.More = Ui::Child(object, "More");
    auto label = object.AddComponent<DualTextLabel>();
    label->Animator = object.AddComponent<Animator>();
    label->Front = Ui::Label(object, "Front"), label->Back = Ui::Label(object, "Back");
    // The entity comes last, when the object already has all its components.
    Ui::OwnEntity(object);
  });
  IEntity& entity = *view->GetComponent<EntityBehaviour>()->Entity;
  EXPECT_TRUE(view->Hint->ActiveSelf() && !view->More->ActiveSelf());
  auto send = [&]<class E>(E event) { world.Engine().ScheduleEvent(event, entity); };
  send(DualTextLabelRequestEvent());
  // The first request is still open, so a second one is dropped. Clearing the label lets the next
  // request through, and the count becomes 2.
  send(DualTextLabelRequestEvent());
  EXPECT_EQ(world.Count("LabelTextWantedEvent"), 1);
  send(DualTextLabelClearEvent());
  send(DualTextLabelRequestEvent());
  EXPECT_EQ(world.Count("LabelTextWantedEvent"), 2);
  // Forward puts the view's NextText on the front.
  send(DualTextLabelForwardEvent());
  EXPECT_EQ(view->GetComponent<DualTextLabel>()->FrontText(), "NEW");
  TextMessage message;
  message.Init("told");
  send(message);
  EXPECT_EQ(view->GetComponent<DualTextLabel>()->BackText(), "TOLD");

  auto groups = Make<AnimatedGroupView>([](auto& made, GameObject& object) {
    for (const char* name : {"a", "b"}) made.Groups[name] = Ui::Child(object, name)->AddComponent<Animator>();
    Ui::OwnEntity(object);
  });
  // The names are put on the label's entity, not on that of the group view, and the view still
  // shows "b" and hides "a".
  entity.AddComponentOf<ShownGroupsComponent>([](auto& shown) { shown.Names = {"b"}; });
  EXPECT_FALSE(groups->Groups["a"]->GetBool("Shown"));
  EXPECT_TRUE(groups->Groups["b"]->GetBool("Shown"));
}

TEST_F(TurningLabels, TheBackKeepsTheOldTextWhileTheLabelTurns) {
  auto label = Make<DualTextLabel>([](GameObject& object) {
    auto made = object.GetComponent<DualTextLabel>();
    made->Animator = object.GetComponent<Animator>();
    made->Front = object.Child("Front")->AddComponent<Text>();
    made->Back = object.Child("Back")->AddComponent<Text>();
  });
  IEntity& entity = With(label);
  auto show = [&](const char* text) {
    TextChangedEvent event;
    event.Current = text;
    event.Animate = true;
    world.Engine().ScheduleEvent(event, entity);
  };
  show("one");
  EXPECT_EQ(label->BackText(), "ONE");
  // Puts the animator into the middle of a turn, so the back must keep "ONE" while the front
  // already has the new text.
  label->Animator->SetState(DualTextLabel::TurningState, 1, 0);
  show("two");
  EXPECT_EQ(label->FrontText(), "TWO");
  EXPECT_EQ(label->BackText(), "ONE");
  label->Animator->SetState("Rest", 1, 0);
  // The same text is sent again: with the turn over, it now reaches the back as well.
  show("two");
  EXPECT_EQ(label->BackText(), "TWO");
}

}  // namespace
}  // namespace game
