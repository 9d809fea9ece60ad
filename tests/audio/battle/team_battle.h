/*
 * Sets up a battle with a map, two sides and scores for the sound tests, so that they only have to
 * add vehicles and change state.
 */
#pragma once

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "battle/world/battle_progress.h"
#include "model/battle/battle.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"

namespace game {

/// A battle between two sides, with all sounds.
struct TeamBattle : test::SoundBattle {
  IEntity& Map = Engine().CreateEntity("Map");
  IEntity& Battle = Engine().CreateEntity("Battle");
  // Entry 0 is team 1 and entry 1 is team 2, which is why Score takes an index and not a team
  // number.
  IEntity* Sides[2] = {&Side(1), &Side(2)};

  IEntity& Side(int team) {
    IEntity& side = Engine().CreateEntity("Side");
    side.JoinGroup<TeamGroupComponent>(team);
    side.AddComponentOf<TeamScoreComponent>();
    return side;
  }
  TeamBattle() {
    Map.AddComponentOf<MapRootComponent>([](auto& map) { map.Root = GameObject::Create("Map"); });
    Battle.AddComponentOf<BattleComponent>();
    Battle.AddComponentOf<TeamBattleMarker>();
  }
  // Replaces the score instead of adding to it. The value is written before the event, because the
  // event itself carries no score.
  void Score(int side, int score) {
    Sides[side]->GetComponentOf<TeamScoreComponent>().Score = score;
    ScoreChangedEvent changed;
    Sides[side]->ScheduleEvent(changed);
  }
};

}  // namespace game
