#pragma once

#include "framework/framework.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace game {

class HudTimerView;
class LinkedHudGauge;
class NamedSpriteSwitcher;

/// The parts of the player's battle display. `Build...` turns an object into a part, `Add...` creates children in it.
struct HudPrefabs {
  /// Like `Ui::Place`, but the position is measured from the corner of the parent to the same corner of the object.
  static Ref<RectTransform> Place(GameObject& object, Vector2 corner, Vector2 position, Vector2 size);
  // Backgrounds that make texts and gauges easy to read.
  static Ref<Image> MakeBox(GameObject& object);
  static Ref<Image> MakePanel(GameObject& object);  // a box that markers avoid
  static Ref<Image> AddBox(GameObject& parent, std::string_view name);
  static Ref<HudTimerView> AddClock(GameObject& parent, std::string_view name, float size);
  static Ref<NamedSpriteSwitcher> AddIcon(GameObject& parent, std::string_view key = {});
  static Ref<LinkedHudGauge> AddSegments(GameObject& object);
  static void CentreTexts(const GameObject& object);  // centres all texts below the object
  static void BuildSlots(GameObject& object);

  static void BuildNewsFeed(GameObject& object);
  static void BuildScoreFeed(GameObject& object);
  static void BuildPresenter(GameObject& object);
  static void AddPopups(GameObject& canvas);

  static void BuildElementRow(GameObject& row);  // for everything in the battle that has a countdown
  static void BuildWarnings(GameObject& object);
  /// Adds the parts that are visible only now and then. `yielding` is hidden while a notification is visible.
  static void AddNotices(GameObject& canvas, const Ref<CanvasGroup>& yielding);
};

}  // namespace game
