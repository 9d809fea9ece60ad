#include "app/practice/named_components.h"
#include "app/practice/practice_desk.h"

namespace game {
namespace {

std::string Number(std::int64_t value) { return std::to_string(value); }

/// Maps, modes, and the search for a battle.
class ModeDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void OnLobbyShared() override {
    Player.Later.After(1, [this] { Player.EnterBattle(); });  // the menu has no button for it yet
  }

  void ShareAccount() override {
    Player.Share(600, "map choice",
                 NamedComponents().Add("NameTextComponent", {"Practice ground"}).Add("MapModesComponent").List);
    const char* names[] = {"Practice", "Teams"};
    for (int i : {0, 1}) {
      NamedComponents mode;
      mode.Add("NameTextComponent", {names[i]}).Add("EntryRangeComponent", {"0", "100"});
      mode.Add("EntryThresholdComponent", {"0"}).Add("EntryOrderComponent", {Number(i)}).Add("LevelRangesComponent");
      Player.Share(610 + i, "battle mode", mode.List);
    }
  }
};
PRACTICE_DESK(7, ModeDesk);

}  // namespace
}  // namespace game
