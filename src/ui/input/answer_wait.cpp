/*
 * Locks a button from the moment its click sends a request until a reply arrives. During records
 * the entities of the events sent by the click and hands them to Wait, which listens to the
 * received commands and starts a timer. OnReceived, GiveUp, Update and OnDisable all finish
 * through End, which undoes what Wait has set up. The lock itself is just the flag isWaiting, read
 * through IsLocked.
 */
#include "ui/input/answer_wait.h"

#include <algorithm>

#include "framework/group.h"
#include "framework/needs/log.h"
#include "model/user/current_user.h"
#include "net/sharing/commands.h"
#include "net/sharing/server_traffic.h"
#include "platform/ui/button.h"
#include "platform/ui/event_system.h"
#include "platform/ui/pointer_reach.h"
#include "ui/building/component_util.h"

namespace game {
namespace {

// Returns the entities that a command names. An empty result has a meaning for OnReceived: it
// counts such a command as an answer.
std::vector<EntityPointer> EntitiesOf(const INetCommand& command) {
  if (const auto* event = dynamic_cast<const SendEventCommand*>(&command)) return event->Entities;
  if (const auto* change = dynamic_cast<const EntityComponentCommand*>(&command)) return {change->Entity};
  return {};
}

bool IsGroup(const ComponentPointer& component) { return dynamic_cast<const GroupComponent*>(component.get()); }

/// Whether two entities are the same or share a group, such as a vehicle, room, party or player.
bool AreJoined(const EntityPointer& one, const EntityPointer& other) {
  // Without this, a null pointer would be dereferenced below. Two nulls count as joined, a null
  // and an entity do not.
  if (!one || !other || one == other) return one == other;
  const std::vector<ComponentPointer> parts = Internal(*one).Components(), others = Internal(*other).Components();
  return std::ranges::any_of(parts, [&](const ComponentPointer& part) {
    return IsGroup(part) && std::ranges::find(others, part) != others.end();
  });
}

}  // namespace

void AnswerWait::During(const Component& button, const std::function<void()>& click) {
  // The object is fetched before the click, which may destroy the button.
  const Ref<GameObject> object = button.GetGameObject();
  Entities named;
  {
    // Only events sent before `click` returns are recorded; a request that is sent later does not
    // lock the button.
    const int listener = ServerTraffic::Sent().AddListener([&named](const INetCommand& command) {
      if (const auto* request = dynamic_cast<const SendEventCommand*>(&command))
        std::ranges::copy(request->Entities, std::back_inserter(named));
    });
    // The listener refers to a local variable, so it must be removed on every way out of this
    // block, even by an exception.
    const ScopeExit stop([listener] { ServerTraffic::Sent().RemoveListener(listener); });
    click();
  }
  // The click may have closed the window of the button.
  if (named.empty() || !object || !object->ActiveInHierarchy()) return;
  ComponentUtil::GetOrAdd<AnswerWait>(object)->Wait(std::move(named));
}

void AnswerWait::DuringClick(const std::function<void()>& click) {
  const Ref<EventSystem> system = EventSystem::Current();
  const Ref<GameObject> selected = system ? system->CurrentSelectedGameObject() : nullptr;
  const auto button = selected ? selected->GetComponent<Button>() : nullptr;
  // Without a selected button the click still runs, but nothing is locked.
  button ? During(*button, click) : click();
}

void AnswerWait::Begin(const Component& button, Entities asked) {
  ComponentUtil::GetOrAdd<AnswerWait>(button.GetGameObject())->Wait(std::move(asked));
}

void AnswerWait::Wait(Entities named) {
  // Ends an earlier wait first, so that its listener and timer do not remain beside the new ones.
  End();
  asked = std::move(named);
  isWaiting = true;
  ServerTraffic::Received().AddListener(this, &AnswerWait::OnReceived);
  InvokeAfter(Longest, &AnswerWait::GiveUp);
}

void AnswerWait::GiveUp() {
  Log::LoggerOf<AnswerWait>().Info(FormatText("The server has not answered {0} for {1} s", Name(), Longest));
  End();
}

void AnswerWait::Update() {
  if (isWaiting && !PointerReach::Includes(*GetGameObject())) End();
}

void AnswerWait::End() {
  // Several paths can end the same wait. The flag is cleared at once, so a second call does
  // nothing.
  if (!std::exchange(isWaiting, false)) return;
  asked.clear();
  // A timer left running would cut the next wait short.
  CancelInvoke();
  ServerTraffic::Received().RemoveListener(this, &AnswerWait::OnReceived);
}

void AnswerWait::OnReceived(const INetCommand& command) {
  if (dynamic_cast<const ValueCommand*>(&command)) return;  // no answer: the server sends its time without a request
  const std::vector<EntityPointer> entities = EntitiesOf(command);
  // If the request named entity A, a command about B is an answer when A and B have a group in
  // common. A command about an entity joined with neither A nor the user leaves the button locked.
  const bool isAnswer =
      entities.empty() || std::ranges::any_of(entities, [this](const EntityPointer& entity) {
        return AreJoined(entity, CurrentUser::Entity()) ||
               std::ranges::any_of(asked, [&](const EntityPointer& each) { return AreJoined(entity, each); });
      });
  if (isAnswer) End();
}

}  // namespace game
