#pragma once

#include "framework/entity.h"
#include "platform/core/behaviour.h"
#include "platform/ui/control_lock.h"

namespace game {

struct INetCommand;

/// Disables a button that has sent a request to the server, until the server answers.
///
/// A request is an event for the server. It is answered by a server command that creates or removes any entity, or that
/// names the user, an entity of the request, or another member of their groups. The wait also ends when the button is
/// hidden or a window covers it: then the click has had an effect, and what it has sent may be a report that nobody
/// answers.
class AnswerWait : public Behaviour, public IControlLock {
 public:
  using Entities = std::vector<std::shared_ptr<IEntity>>;
  static constexpr float Ordinary = 10, Payment = 30, Slow = 60;  // seconds; `Slow`: savings and special offers

  float Longest = Ordinary;  // seconds until the button works again without an answer
  FIELDS(Behaviour, Longest)

  /// Runs `click`, then lets the button on the component's object wait if that has sent a request.
  static void During(const Component& button, const std::function<void()>& click);
  /// Like `During`, for the button that the player has clicked: the selected one.
  static void DuringClick(const std::function<void()>& click);
  /// Lets the button wait for a request that is sent later.
  static void Begin(const Component& button, Entities asked);

  bool IsLocked() const override { return isWaiting; }
  void End();
  void Update() override;
  void OnDisable() override { End(); }

 private:
  void Wait(Entities named);
  void OnReceived(const INetCommand& command);
  void GiveUp();

  Entities asked;
  bool isWaiting = false;
};

}  // namespace game
