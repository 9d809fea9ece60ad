/*
 * Checks how long a button stays disabled after a click that asks the server something. A click
 * sends an event to the panel's entity; a listener turns one kind of event into a server request,
 * and the request is what starts the wait. Tests then play the server by invoking its received
 * commands, or let time pass, and see whether the button can be used again.
 */
#include "ui/input/answer_wait.h"

#include "net/sharing/commands.h"
#include "net/sharing/server_traffic.h"
#include "support/menu_world.h"
#include "ui/input/entity_event_trigger.h"

namespace game {
namespace {

struct AskServerEvent : EcsEvent {};
struct LocalClickEvent : EcsEvent {};

/// Forwards only `AskServerEvent` to the server.
struct Line : IEventListener {
  int Requests = 0;

  void OnEvent(EcsEvent& event, std::span<IEntity* const> targets) override {
    if (!dynamic_cast<AskServerEvent*>(&event)) return;
    ++Requests;
    SendEventCommand request;
    for (IEntity* target : targets) request.Entities.push_back(target->Share());
    // Announcing the request as sent is what lets the button know that it has an answer to wait
    // for.
    ServerTraffic::Sent().Invoke(request);
  }
};

struct Answers : testing::Test {
  // The body runs after the members are built, so the world already exists. The destructor's body
  // runs before they are destroyed, so the listener is removed while still alive.
  Answers() { Injected<IEngineService>()->AddEventListener(line); }
  ~Answers() override { Injected<IEngineService>()->RemoveEventListener(line); }

  // The panel is tied to the item, so clicks are sent with that entity as their target.
  template <class E>
  Ref<Button> AddButton() {
    const Ref<GameObject> panel = world.Add("Panel");
    panel->AddComponent<EntityBehaviour>()->Entity = item.Share();
    return EntityEvents::AddButton<E>(*panel, "Ask");
  }
  // Plays an answer from the server that concerns the given entity.
  static void Receive(IEntity& entity) {
    SendEventCommand command;
    command.Entities = {entity.Share()};
    ServerTraffic::Received().Invoke(command);
  }

  Line line;
  test::MenuWorld world;
  IEntity &item = world.Entity("item"), &other = world.Entity("other");
};

TEST_F(Answers, AButtonIsDisabledUntilTheAnswer) {
  const Ref<Button> button = AddButton<AskServerEvent>();
  // The first click disables the button, so the other two send nothing.
  for (int clicks = 0; clicks < 3; ++clicks) button->OnSubmit(nullptr);
  EXPECT_EQ(line.Requests, 1);
  // An answer about another entity and a command of another kind both leave the wait running.
  Receive(other);
  ServerTraffic::Received().Invoke(ValueCommand());
  EXPECT_FALSE(button->IsInteractable());
  Receive(item);
  button->OnSubmit(nullptr);
  EXPECT_EQ(line.Requests, 2);
  // A shared entity counts as an answer too, even when the command is empty.
  ServerTraffic::Received().Invoke(EntityShareCommand());
  EXPECT_TRUE(button->IsInteractable());
}

TEST_F(Answers, AButtonIsEnabledAgainAfterTheLongestWait) {
  const Ref<Button> button = AddButton<AskServerEvent>();
  // With a limit of 2 seconds the button is still locked after 1.9 and free after 2.1, without any
  // answer.
  button->GetGameObject()->AddComponent<AnswerWait>()->Longest = 2;
  button->OnSubmit(nullptr);
  world.Run(1.9f);
  EXPECT_FALSE(button->IsInteractable());
  world.Run(0.2f);
  EXPECT_TRUE(button->IsInteractable());
}

// A second lock on the same button that is always open; the button must obey the closed one beside
// it.
class OpenLock : public Behaviour, public IControlLock {
 public:
  FIELDS(Behaviour)
  bool IsLocked() const override { return false; }
};

TEST_F(Answers, AnotherLockDoesNotEndTheWait) {
  const Ref<Button> button = AddButton<AskServerEvent>();
  button->GetGameObject()->AddComponent<OpenLock>();
  button->OnSubmit(nullptr);
  EXPECT_FALSE(button->IsInteractable());
}

TEST_F(Answers, HidingAButtonEndsTheWait) {
  const Ref<Button> button = AddButton<AskServerEvent>();
  button->OnSubmit(nullptr);
  // Deactivating the button drops the wait, so it isn't stuck when it is shown again.
  button->GetGameObject()->SetActive(false);
  button->GetGameObject()->SetActive(true);
  EXPECT_TRUE(button->IsInteractable());
}

TEST_F(Answers, AClickThatSendsNothingDoesNotWait) {
  const Ref<Button> button = AddButton<LocalClickEvent>();
  // The event goes out, but the listener makes no request from it, so there is no answer to wait
  // for.
  button->OnSubmit(nullptr);
  EXPECT_TRUE(button->IsInteractable());
  EXPECT_EQ(world.Count("LocalClickEvent"), 1);
}

}  // namespace
}  // namespace game
