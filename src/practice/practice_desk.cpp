/*
 * Collects the makers of desks that Line objects register by number, builds a player's desks from
 * them in that order, and passes an event to each answer of a desk.
 */
#include "practice/practice_desk.h"

namespace game {
namespace {

// Created at the first call, because static Line objects in other files can be constructed before
// the statics of this one.
auto& Makers() {
  static std::multimap<int, PracticeDesk* (*)(PracticePlayer&)> makers;
  return makers;
}

}  // namespace

PracticeDesk::Line::Line(int number, PracticeDesk* (*make)(PracticePlayer&)) { Makers().emplace(number, make); }

std::vector<std::unique_ptr<PracticeDesk>> PracticeDesk::OpenAll(PracticePlayer& player) {
  std::vector<std::unique_ptr<PracticeDesk>> desks;
  for (const auto& [number, make] : Makers()) desks.emplace_back(make(player));
  return desks;
}

void PracticeDesk::OnEvent(EcsEvent& event, const Targets& targets) {
  for (const auto& answer : answers) answer(event, targets);
}

}  // namespace game
