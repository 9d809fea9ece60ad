/*
 * Builds the event's text form, with the hits joined by commas and Factor left out.
 */
#include "battle/weapons/hits/hit_list_event.h"

namespace game {

REGISTER(HitListEvent);

std::string HitListEvent::ToText() const {
  std::string hits;
  for (const HitSnapshot& hit : Hits) (hits += hits.empty() ? "" : ", ") += hit.ToText();
  return FormatText("hits: {0}; surface: {1}", hits, Surface);
}

}  // namespace game
