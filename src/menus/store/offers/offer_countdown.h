#pragma once

#include "framework/component.h"
#include "menus/store/offers/offer_components.h"
#include "platform/ui/text.h"

namespace game {

/// Shows hours, minutes and seconds until a time of the game clock. At the end, OnFinished is called once.
class OfferCountdown : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
  std::function<void()> OnFinished;
  GameTime End;
  bool Running = false;

  using Behaviour::Start;
  void Start(float seconds);
  // Counts down the whole seconds that the offer has left.
  void StartFor(const IEntity& offer, std::function<void()> onFinished);
  void Stop();  // does not call OnFinished
  float Remaining() const { return remaining; }
  void SetRemaining(float seconds);
  static std::string FormatTime(double seconds);

  void Update() override;

 private:
  float remaining = 0;
};

}  // namespace game
