#pragma once

#include "framework/component.h"
#include "menus/store/offers/offer_components.h"
#include "platform/ui/text.h"

namespace game {

/// Hours, minutes and seconds until a moment of the game clock. Calls back once when it has come.
class OfferCountdown : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
  std::function<void()> OnFinished;
  GameTime End;
  bool Running = false;

  using Behaviour::Start;
  void Start(float seconds);
  void StartFor(const IEntity& offer, std::function<void()> onFinished);  // with the whole seconds that it has left
  void Stop();                                                            // without the call
  float Remaining() const { return remaining; }
  void SetRemaining(float seconds);
  static std::string FormatTime(double seconds);

  void Update() override;

 private:
  float remaining = 0;
};

}  // namespace game
