#pragma once

#include "framework/framework.h"

namespace game {

/// Ends the wait for a server that is there but does not give what the player cannot go on without.
class AnswerWatch : public Behaviour {
 public:
  static constexpr float Patience = 60;  // seconds
  FIELDS(Behaviour)

  void Update() override;

 private:
  std::string_view owed;
  float waited = 0;
};

}  // namespace game
