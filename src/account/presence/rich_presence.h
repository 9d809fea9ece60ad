#pragma once

#include "framework/framework.h"

namespace game {

/// The activity that the player's friends see. Times are Unix seconds, or 0.
struct PresenceActivity {
  int Type = 0;
  std::string State, Details;
  std::int64_t Start = 0, End = 0;
  std::string LargeImage, LargeText, SmallImage, SmallText;
  std::string PartyId;
  int CurrentSize = 0, MaxSize = 0;
  std::string Spectate;
  bool operator==(const PresenceActivity&) const = default;
};

/// The connection to the program that shows the activity. Failures throw an `Error`.
class IPresenceCore {
 public:
  virtual ~IPresenceCore() = default;
  virtual void UpdateActivity(const PresenceActivity& activity, std::function<void(bool succeeded)> done) = 0;
  virtual bool RunCallbacks() = 0;  // returns false if the connection is lost
};

/// Shows the player's activity to friends in another program. Sends only changes.
class RichPresence {
 public:
  using Connector = std::function<std::unique_ptr<IPresenceCore>(std::int64_t applicationId, int flags)>;
  using Moment = std::optional<std::int64_t>;
  static constexpr std::int64_t ApplicationId = 1;
  static constexpr int NoClientRequired = 1;
  static constexpr std::string_view DefaultLargeImage = "logo", DefaultLargeText = "Vehicle combat",
                                    MenuDetails = "In the garage";

  static Connector& Connect();  // set before the first use, by a build that has an IPresenceCore
  static RichPresence& Instance();
  RichPresence();

  void Start();
  void RunCallbacks();  // once per frame
  void Shutdown();
  bool Started = false;

  const PresenceActivity& Activity();
  void Update(const std::function<void(PresenceActivity&)>& modify);
  void SetType(int type);
  void SetState(std::string_view text);
  void SetDetails(std::string_view text);
  void SetLargeText(std::string_view text);
  void SetSmallAsset(std::string_view image, std::string_view text);
  void SetStartTime(Moment time);
  void SetEndTime(Moment time);
  void SetParty(std::string_view id, int current, int max);  // no party if `max` is 0
  void SetSpectateFixed();

 private:
  std::shared_ptr<IPresenceCore> core;
  PresenceActivity activity;
};

}  // namespace game
