/*
 * Updates the result flags value by value; a tie with another entity keeps the lead.
 */
#include "battle/hud/score/standing.h"

namespace game {

void NearStanding::Visit(const IEntity& entity, int value) {
  if (&entity == Self) return;
  // The wider type keeps the difference from overflowing. With Range 5, the values 10 and 15 are
  // not near.
  if (std::abs(static_cast<std::int64_t>(Own) - value) < Range) Near = true;
  if (Own < value) Leading = false;
}

void TieStanding::Visit(const IEntity& entity, int value) {
  if (&entity == Self) return;
  if (value != Own) AllEqual = false;
  if (Own < value) Leading = false;
}

}  // namespace game
