#include "extras/menus/store/input_request_form.h"

#include "account/login/form_reply.h"
#include "extras/ui/animation/animated_focus_panel.h"
#include "menus/items/item_fixture.h"
#include "platform/ui/input_field.h"
#include "ui/building/ui_tree.h"

namespace {

struct InputRequests : ItemFixture {
  InputRequests() : ItemFixture({"InputResultSystem"}) {}
};

TEST_F(InputRequests, ARefusedInputIsCleared) {
  auto form = World.Make<InputRequestForm>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    object.AddComponent<AnimatedFocusPanel>();
    made.Field = Ui::Add<InputField>(object, "Field");
    Ui::OwnEntity(object);
  });
  form->Field->SetText("code");
  for (bool success : {true, false}) {
    FormReplyEvent reply;
    reply.Success = success;
    World.Engine().ScheduleEvent(reply, User);
    EXPECT_EQ(form->Field->Text(), success ? "code" : "");
    EXPECT_EQ(World.Count("InputRequestFinishedEvent"), 1);
  }
}

}  // namespace
