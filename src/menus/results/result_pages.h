#pragma once

#include "framework/component.h"

namespace game {

class TabGroup;

/// Shows the pages of a battle result in turn: the best player, the user's earnings, the table.
class StateCardWidget : public Behaviour, public IComponent {
 public:
  enum States { Hidden = -1, Offered, InProgress, Completed };
  static constexpr std::string_view StateParameter = "State", VisibleFlag = "Visible", PartsFlag = "Parts";

  Ref<TabGroup> Tabs;
  Ref<GameObject> PartOne, PartTwo, PartThree, PartFour;
  std::vector<Ref<GameObject>> Extras;
  FIELDS(Behaviour, Tabs, PartOne, PartTwo, PartThree, PartFour, Extras)
  std::int32_t State = Hidden;
  bool FlagA = false;  // the battle earned nothing
  bool FlagB = false;  // the user only watched
  bool FlagC = false;  // the user is new to the game
  bool FlagD = false;  // the user cannot start another battle
  bool FlagE = false;  // the user has played

  void SetState(std::int32_t state);
  void HideAll();
  void ShowVisible() { SetFlag(VisibleFlag, true); }
  void HideVisible() { SetFlag(VisibleFlag, false); }
  void RefreshParts();
  void HideParts() { SetFlag(PartsFlag, false); }

  void Configure(bool hasNoEarnings, bool isSpectator, bool isNewPlayer, bool cannotRematch, bool hasPlayed);
  void ResetToOffer();
  void Advance();
  void SetInProgress();
  void Complete();

  void OnDisable() override { HideAll(); }

 private:
  void SetFlag(std::string_view name, bool value) const;
  void Offer();
};

/// Numbers for scripts of the menu scene. The game itself does not read these numbers.
struct NumericSettingsDefaults : Behaviour {
  double SettingA = 2100, SettingB = 10;
  std::int32_t SettingC = 10, SettingD = 5, SettingE = 1000;
  std::uint8_t SettingF = 3;
  std::int32_t SettingG = 800, SettingH = 100, SettingI = 8000, SettingJ = 500, SettingK = 2000, SettingL = 6000;
  std::int32_t SettingM = 5000, SettingN = 10000, SettingO = 1000, SettingP = 50;
  float SettingQ = 2;
  std::int32_t SettingR = 300, SettingS = 100, SettingT = 62, SettingU = 1;
  std::int64_t SettingV = 1, SettingW = 2, SettingX = 3, SettingY = 4;
  FIELDS(Behaviour, SettingA, SettingB, SettingC, SettingD, SettingE, SettingF, SettingG, SettingH, SettingI, SettingJ,
         SettingK, SettingL, SettingM, SettingN, SettingO, SettingP, SettingQ, SettingR, SettingS, SettingT, SettingU,
         SettingV, SettingW, SettingX, SettingY)
};

}  // namespace game
