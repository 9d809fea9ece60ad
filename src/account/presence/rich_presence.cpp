/*
 * Keeps one activity in memory and passes it to the presence library when it changes. The setters
 * go through `Update`, which compares the new activity with the old one. What is set before
 * `Start` is kept and goes out with the first send. Without a connector, or if connecting fails,
 * `core` stays null: `Start` then does nothing, and the setters still change the stored activity.
 */
#include "account/presence/rich_presence.h"

#include "platform/machine/application.h"

namespace game {

// Returns a reference so that a build can assign its connector. The constructor reads it once, so
// a later assignment does not reach an existing instance.
RichPresence::Connector& RichPresence::Connect() {
  static PerRun<Connector> connector;
  return connector;
}

RichPresence& RichPresence::Instance() {
  static PerRun<std::shared_ptr<RichPresence>> instance;
  if (!*instance) instance = std::make_shared<RichPresence>();
  return **instance;
}

RichPresence::RichPresence() {
  try {
    if (!Connect()) throw NotSupportedError("this build does not include the library for rich presence");
    core = Connect()(ApplicationId, NoClientRequired);
  } catch (const Error& error) {
    Debug::Log("Rich presence is not available: " + error.Message());
  }
}

void RichPresence::Start() {
  if (!core) return;
  try {
    core->UpdateActivity(
        Activity(), [](bool succeeded) { Debug::Log(FormatText("Rich presence: {0}", succeeded ? "Ok" : "Failed")); });
    Started = true;
  } catch (const std::exception& error) {
    // `core` is kept after a failure, so `Start` can be called again.
    Debug::Log(FormatText("Rich presence cannot start: {0}", error.what()));
    Started = false;
  }
}

void RichPresence::RunCallbacks() {
  // `Started` implies that `core` is set, which is why there is no null check. Code outside must
  // not set the flag itself.
  if (Started && !core->RunCallbacks()) Shutdown();
}

void RichPresence::Shutdown() {
  // Drops the connection only if it was started; a second call does nothing. Afterwards `Start`
  // has no effect on this instance.
  if (std::exchange(Started, false)) core = nullptr;
}

const PresenceActivity& RichPresence::Activity() {
  // An activity with nothing set counts as new and gets the texts for the menu.
  if (activity == PresenceActivity()) {
    activity.LargeImage = DefaultLargeImage;
    activity.LargeText = DefaultLargeText;
    activity.Details = MenuDetails;
  }
  return activity;
}

void RichPresence::Update(const std::function<void(PresenceActivity&)>& modify) {
  // Changes a copy, so that equal values send nothing and an exception in `modify` leaves the
  // stored activity as it was.
  PresenceActivity next = Activity();
  modify(next);
  if (next == activity) return;
  activity = next;
  if (Started) core->UpdateActivity(activity, [](bool) {});
}

void RichPresence::SetType(int type) {
  Update([&](auto& next) { next.Type = type; });
}
void RichPresence::SetState(std::string_view text) {
  Update([&](auto& next) { next.State = text; });
}
void RichPresence::SetDetails(std::string_view text) {
  Update([&](auto& next) { next.Details = text; });
}
void RichPresence::SetLargeText(std::string_view text) {
  Update([&](auto& next) { next.LargeText = text; });
}
void RichPresence::SetStartTime(Moment time) {
  Update([&](auto& next) { next.Start = time.value_or(0); });
}
void RichPresence::SetEndTime(Moment time) {
  Update([&](auto& next) { next.End = time.value_or(0); });
}

void RichPresence::SetSmallAsset(std::string_view image, std::string_view text) {
  Update([&](PresenceActivity& next) {
    next.SmallImage = image;
    next.SmallText = text;
  });
}

void RichPresence::SetParty(std::string_view id, int current, int max) {
  // Without a positive `max` the three fields are cleared together: ("a", 3, 0) gives an empty id
  // and 0 of 0.
  Update([&](PresenceActivity& next) {
    next.PartyId = max > 0 ? id : "";
    next.CurrentSize = max > 0 ? current : 0;
    next.MaxSize = std::max(max, 0);
  });
}

void RichPresence::SetSpectateFixed() {
  // Fills in the defaults first. If `Spectate` were set on an empty activity, it would no longer
  // count as new and would never get them.
  Activity();
  activity.Spectate = "spectate";
  if (!Started) return;
  core->UpdateActivity(activity, [](bool succeeded) {
    Application::WriteLine(succeeded ? "Friends can watch" : "Friends cannot watch");
  });
}

}  // namespace game
