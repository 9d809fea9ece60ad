#pragma once

#include "framework/framework.h"

namespace game {

/// Shows an error if a connected server does not send what the player needs to continue.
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
