/*
 * Gives each side its colour and its texts as seen by the local player. Fit reads the team number
 * of that player, derives a colour and a key suffix for side 1 and side 2, and writes them to the
 * name colours, the SideColour graphics, the team banner and the outcome banner.
 */
#include "battle/hud/score/side_colours.h"

#include "battle/hud/hud_canvases.h"
#include "battle/hud/messages/name_format.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/score/outcome_banner.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "platform/ui/graphic.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

/// Adapts the colours of the battle display, and the texts with their names, to the player's side.
class SideColoursSystem : public EntityLookup {
 public:
  struct PersonNode : Node {
    Has<LocalPlayerComponent> IsLocal;
    Has<TeamComponent> Team;
  };
  using NamesNode = NodeWith<TeamColourSet>;
  using BannerNode = NodeWith<TeamEventBanner>;
  using OutcomeNode = NodeWith<OutcomeBanner>;

  SideColoursSystem() { OnArrival<&SideColoursSystem::Fit>(*this); }

  void Fit(EcsEvent&, PersonNode& person, All<NamesNode> names, All<BannerNode> banner, All<OutcomeNode> outcome) {
    // A team number other than 2 is treated like side 1. For a player of team 2, first is the foe
    // colour and second the friend colour.
    const bool isSecond = person.Team->Team == 2;
    const Color first = isSecond ? UiSurface::Foe : UiSurface::Friend,
                second = isSecond ? UiSurface::Friend : UiSurface::Foe;
    names->Its->Team1 = first;
    names->Its->Team2 = second;
    for (const auto& part : names->Its->GetTransform()->Root()->GetComponentsInChildren<SideColour>(true))
      part->GetComponent<Graphic>()->SetColor(part->Side == 1 ? first : second);

    // Suffixes of texts: 1 is for those about blue, 2 for those about red.
    const std::string_view one = isSecond ? "2" : "1", two = isSecond ? "1" : "2";
    // For a player of team 2, OwnTeam1 gets "hudOwnActionTeam2": the field is numbered by side,
    // the key by colour.
    const auto key = [](std::string_view text, std::string_view side) {
      return LocalizedKey{std::string(text).append(side)};
    };
    banner->Its->OwnTeam1 = key("hudOwnActionTeam", one);
    banner->Its->OwnTeam2 = key("hudOwnActionTeam", two);
    banner->Its->EnemyTeam1 = key("hudEnemyActionTeam", one);
    banner->Its->EnemyTeam2 = key("hudEnemyActionTeam", two);
    outcome->Its->Colors = {UiSurface::Text, first, second};
    outcome->Its->ResultKey1 = key("hudOutcomeSide", one);
    outcome->Its->ResultKey2 = key("hudOutcomeSide", two);
    // Comes last, so that the refresh works with the new colours and keys.
    outcome->Its->Refresh();
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, SideColoursSystem);

}  // namespace
}  // namespace game
