#pragma once

#include "framework/entity.h"
#include "platform/core/behaviour.h"
#include "platform/ui/control_lock.h"

namespace game {

struct INetCommand;

/// Disables a button that has sent a request to the server, until the server answers.
///
/// A request is an event that is sent to the server. Each server command that creates or removes an entity counts as
/// the answer. So does a command about the user, about an entity of the request, or about a member of their groups. The
/// wait also ends when the button is hidden or covered by a window. In that case the click had its effect, and the
/// server may never answer.
class AnswerWait : public Behaviour, public IControlLock {
 public:
  using Entities = std::vector<std::shared_ptr<IEntity>>;
  static constexpr float Ordinary = 10, Payment = 30;  // seconds

  float Longest = Ordinary;  // seconds until the button is enabled again without an answer
  FIELDS(Behaviour, Longest)

  /// Runs `click`. If `click` sends a request, disables the button until the answer.
  static void During(const Component& button, const std::function<void()>& click);
  /// Runs `click` like `During`, for the button that the player has just clicked.
  static void DuringClick(const std::function<void()>& click);
  /// Disables the button until the answer to a request about the entities `asked`.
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
