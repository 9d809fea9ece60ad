/*
 * Divides the screen, less a gap at its edges, into the areas of the battle display by cutting
 * strips off columns at the left, middle and right. A cut takes its strip off the area it is
 * called on, so within a column the statements run from the screen's edge inwards. A cut from a
 * copy, `UiArea(x)`, leaves `x` whole, and the next cut from `x` may then use the same space.
 */
#include "battle/hud/hud_areas.h"

#include "ui/looks/ui_surface.h"

namespace game {

HudAreas::HudAreas() {
  const UiArea screen = UiArea().Inset(Gap::Edge);

  UiArea left = UiArea(screen).CutLeft(344);
  Hint = left.CutTop(48, Gap::Small);
  UiArea notices = UiArea(left).CutLeft(320);
  Notification = notices.CutTop(40, Gap::Small);
  for (UiArea* line : {&ObjectiveBars, &Round, &ObjectiveReached}) *line = notices.CutTop(24, Gap::Small);
  Health = left.CutBottom(Gauge.Y, Gap::Inside).CutLeft(Gauge.X);
  Chat = left.CutBottom(232, Gap::Small);
  ChatHint = left.CutBottom(24).CutLeft(272);

  UiArea middle = screen.Middle(384);
  Scores = middle.CutTop(40, Gap::Small);
  Clock = Scores.Middle(176);
  Status = middle.CutTop(24, Gap::Small);
  Banner = middle.CutTop(32, Gap::Small);
  ScoreFeed = middle.CutTop(48, Gap::Small).Inset(-88, 0);  // wider, to have room for long names
  Warning = middle.CutTop(24, Gap::Small);
  Countdown = Warning.Middle(204);  // overlaps `Warning`, because they are never visible together
  Gauges = UiArea(middle).CutTop(40).Middle(Gauge.X);
  Players = middle.Inset(-156, 0);  // room for two lists

  UiArea vehicle = screen.Middle(2 * Gauge.X + Gap::Small);
  Slots = vehicle.CutBottom(64, Gap::Small);
  Elements = UiArea(vehicle).CutBottom(32);
  std::tie(CentreHealth, CentreWeapon) = vehicle.CutBottom(Gauge.Y, Gap::Small).Halves(Gap::Small);
  CentreElements = vehicle.CutBottom(32);

  UiArea right = UiArea(screen).CutRight(408);
  // Discarded, because it only keeps this height free: `News` takes the same 120 from the whole
  // screen, being 520 wide where this column has 408.
  right.CutTop(120, Gap::Small);
  News = UiArea(screen).CutRight(520).CutTop(120);  // room for five lines with two long names each
  Popup = right.CutTop(80);
  Weapon = right.CutBottom(Gauge.Y, Gap::Small).CutRight(Gauge.X);
  Supply = right.CutBottom(32, Gap::Small).CutRight(Gauge.X);
  Keys = right.CutBottom(336, Gap::Small).CutRight(344);
}

}  // namespace game
