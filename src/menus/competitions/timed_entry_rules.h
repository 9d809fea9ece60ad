#pragma once

#include "framework/entity.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IEngineService;

/// The data of a timed entry: the rules, the participants and the score of each side.
struct NoticeFilter : PlainComponent, SharedMarker, IReplaceHook {
  static constexpr std::string_view NoOwnKey = "solo";  // mode of an entry with only one side

  std::vector<std::string> SideTwoKeys;
  bool SideTwoOpen = false;
  std::vector<std::string> SideTwoNames;
  std::int32_t SideTwoScore = 0;
  std::vector<std::int32_t> SideTwoCounts;
  std::int32_t Capacity = 0;
  std::int32_t RankLimit = 0;  // highest level that can take part; no limit if 0 or less
  std::string ModeText;
  std::int32_t Participants = 0;
  std::vector<std::string> SideOneKeys;
  bool SideOneOpen = false;
  std::vector<std::string> SideOneNames;
  std::int32_t SideOneScore = 0;
  std::vector<std::int32_t> SideOneCounts;
  std::int32_t ExtraValue = 0, TimerMode = 0, TimerSeconds = 0;
  FIELDS(PlainComponent, SideTwoKeys, SideTwoOpen, SideTwoNames, SideTwoScore, SideTwoCounts, Capacity, RankLimit,
         ModeText, Participants, SideOneKeys, SideOneOpen, SideOneNames, SideOneScore, SideOneCounts, ExtraValue,
         TimerMode, TimerSeconds)
  std::optional<float> ArrivedAt;  // real time at which the data arrived

  bool AllowsLevel(int level) const { return RankLimit <= 0 || RankLimit >= level; }
  bool HasCustomKey() const { return ModeText != NoOwnKey; }
  static void Dispatch(IEntity& notice);    // reports that the player looks at the notice
  void OnReplace(IEntity& entry) override;  // updates the entry's card

  static inline Injected<IEngineService> Service;
};

}  // namespace game
