/*
 * Begins an action on a menu screen, such as opening a list or dragging a slider, goes home in the
 * middle of it and opens the same screen again, which must look as it did at first. A listing of
 * the visible objects is taken once for a screen and serves as the reference for the actions tried
 * there. An action reports whether it could begin, and only those that did are followed by
 * leaving, reopening and comparing.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "app/game_run.h"
#include "battle/input/key_binding_screen.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input_field.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/slider.h"
#include "ui/dropdowns/dropdown.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

using test::GameRun;

/// Tests screens that close at any moment, for example because a battle begins.
struct LeftScreensRoad : testing::Test {
  using Way = std::vector<std::string_view>;

  LeftScreensRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    game.Run(2);
  }

  // The paths are clicked in order. The pointer then goes to the same point each time, so that
  // hover effects cannot differ between the listings that are compared.
  void Open(const Way& way) {
    for (auto button : way) game.Click(button);
    MovePointer(2, 2);
    game.Run(1);
  }
  // The mouse button is released only after going home, because Drag leaves it pressed and the
  // screen has to close during the drag.
  void Leave() {
    ScreenStateManager::Instance()->ClearHistoryAndGoHome();
    game.Run(0.5f);
    ReleaseMouse(0);
    game.Run(0.5f);
  }

  /// Returns the paths of all visible objects.
  static std::vector<std::string> Seen() {
    std::vector<std::string> seen;
    for (const auto& graphic : Object::FindObjectsOfType<Graphic>()) {
      // The visible opacity is the alpha of the graphic times that of the canvas groups on it and
      // above it. A colour alpha of 0.5 in a group with 0.08 gives 0.04, which counts as hidden.
      float opacity = graphic->Color().A;
      std::string path;
      for (Ref<Transform> at = graphic->GetTransform(); at; at = at->Parent()) {
        path = "/" + at->Name() + path;
        if (const auto group = at->GetComponent<CanvasGroup>()) opacity *= group->Alpha;
      }
      if (opacity > 0.05f && path.find("/Chat") == path.npos) seen.push_back(path);
    }
    // The comparison with set_symmetric_difference needs sorted input.
    std::ranges::sort(seen);
    return seen;
  }

  template <class T>
  static std::vector<Ref<T>> Usable() {
    std::vector<Ref<T>> found;
    for (const Ref<T>& part : Object::FindObjectsOfType<T>()) {
      const auto control = part->template GetComponentInParent<Selectable>();
      if (control && control->IsInteractable()) found.push_back(part);
    }
    return found;
  }

  // Each of these functions begins an action on the visible screen. It returns false if the screen has no such action.
  bool OpenList() {
    for (const auto& list : Usable<DropdownPopup>()) {
      // A click need not open the list, so the next one is tried until one reports that it is
      // open.
      Click(list);
      game.Run(0.3f);
      if (list->IsOpen()) return true;
    }
    return false;
  }
  bool WaitForKey() {
    const auto keys = Usable<KeyBindingRow>();
    if (keys.empty()) return false;
    Click(keys.front()->GetTransform()->Parent());
    game.Run(0.3f);
    return keys.front()->Listening();
  }
  bool WriteInField() {
    const auto fields = Usable<InputField>();
    if (fields.empty()) return false;
    Click(fields.front());
    game.Run(0.1f);
    Type("ab");
    game.Run(0.3f);
    // The text must be exactly "ab", so a field that keeps earlier text does not count as begun.
    return fields.front()->Text() == "ab";
  }
  bool RestOnHint() {
    for (const auto& source : Usable<TooltipSource>()) {
      MoveTo(source);
      game.Run(0.6f);
      if (TooltipPresenter::Instance()->Visible) return true;
    }
    return false;
  }
  template <class T>
  bool Drag() {
    // This returns with the button still held and the pointer 30 further along both axes. Leave
    // ends the drag.
    const auto parts = Object::FindObjectsOfType<T>();
    if (parts.empty()) return false;
    MoveTo(parts.front());
    PressMouse(0);
    game.Run(0.1f);
    const Vector2 place = ScreenPointOf(parts.front());
    MovePointer(place.X + 30, place.Y + 30);
    game.Run(0.1f);
    return true;
  }

  // The machine must be declared before the game, which is constructed from it and has to be
  // destroyed first.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(LeftScreensRoad, ReopenedScreenIsInItsOriginalState) {
  const std::pair<const char*, bool (LeftScreensRoad::*)()> beginnings[] = {
      {"an open list", &LeftScreensRoad::OpenList},
      {"a key that waits", &LeftScreensRoad::WaitForKey},
      {"a field that is being edited", &LeftScreensRoad::WriteInField},
      {"a tooltip", &LeftScreensRoad::RestOnHint},
      {"a slider", &LeftScreensRoad::Drag<Slider>},
      {"a list that is dragged", &LeftScreensRoad::Drag<ScrollRect>}};
  const Way screens[] = {{"Bar/Battle"},
                         {"Bar/Battle", "Rooms/List"},
                         {"Bar/Battle", "Rooms/New"},
                         {"Bar/Players"},
                         {"Bar/Settings"},
                         {"Bar/Settings", "Tabs/Game"},
                         {"Bar/Settings", "Tabs/Language"},
                         {"Bar/Settings", "Tabs/Keys"},
                         {"Bar/Settings", "Tabs/Account"}};
  int begun = 0;
  for (const Way& way : screens) {
    Open(way);
    const auto first = Seen();
    for (const auto& [what, begin] : beginnings) {
      // An action that did not begin is skipped without leaving, so the next one starts on the
      // screen that is still open.
      if (!(this->*begin)()) continue;
      ++begun;
      Leave();
      Open(way);
      std::vector<std::string> changes;
      // This collects paths found in only one of the listings: {a, b} against {b, c} gives {a, c}.
      // Repeated paths count too, so one seen three times at first and twice later is reported
      // once.
      std::ranges::set_symmetric_difference(first, Seen(), std::back_inserter(changes));
      EXPECT_THAT(changes, testing::IsEmpty()) << way.back() << " after " << what;
      EXPECT_FALSE(TooltipPresenter::Instance()->Visible) << way.back() << " after " << what;
      EXPECT_TRUE(std::ranges::none_of(Object::FindObjectsOfType<DropdownPopup>(), [](const auto& list) {
        return list->IsOpen();
      })) << way.back();
      EXPECT_FALSE(KeyBindingRow::IsAnyListening());
    }
    Leave();
  }
  // Without this check the test would pass even if no action ever began. Nine screens with six
  // actions allow 54 at most, and at least 16 must begin.
  EXPECT_GT(begun, 15);
}

}  // namespace
}  // namespace game
