/*
 * Drives a clock label from the game time: each Update derives the remaining time anew from End,
 * so slow frames add no drift.
 */
#include "menus/store/offers/offer_countdown.h"

#include "framework/nodes/part_of.h"
namespace game {

void OfferCountdown::Start(float seconds) {
  End = GameTime::Now() + seconds;
  SetRemaining(End - GameTime::Now());
  Running = true;
}

void OfferCountdown::StartFor(const IEntity& offer, std::function<void()> onFinished) {
  Start(std::trunc(PartOf<OfferEndTime>(offer).SecondsLeft()));
  OnFinished = std::move(onFinished);
}

void OfferCountdown::Stop() {
  SetRemaining(0);
  Running = false;
}

void OfferCountdown::SetRemaining(float seconds) {
  remaining = seconds;
  if (const std::string text = FormatTime(seconds); text != Text->Content()) Text->SetContent(text);
}

std::string OfferCountdown::FormatTime(double seconds) {
  const std::int64_t whole = std::max<std::int64_t>(TruncToInt64(seconds), 0);
  // Hours are not wrapped into days: 3725 seconds give 1:02:05, and 90000 give 25:00:00. Negative
  // time reads as zero.
  return FormatText("{0}:{1:00}:{2:00}", whole / 3600, whole / 60 % 60, whole % 60);
}

void OfferCountdown::Update() {
  if (!Running || !Text) return;
  SetRemaining(End - GameTime::Now());
  if (remaining > 0) return;
  // Stopped before the callback runs, so that a countdown which the callback starts keeps running.
  Stop();
  if (const auto finished = OnFinished) finished();
}

}  // namespace game
