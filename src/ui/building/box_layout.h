/*
 * Sets up layout components on existing objects and adds each one only when it is missing, so a
 * call can be repeated on the same object. Stack and Line configure the parent that arranges,
 * while the Keep methods and TakeRest configure the parts that it arranges. The two sides belong
 * together: neither group forces its children to grow in height, and a line does not force their
 * width either, so the flexible size of each part decides who gets the spare room.
 */
#pragma once

#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/component_util.h"
#include "ui/looks/ui_surface.h"

namespace game {

/// Builds rows and columns whose parts are as large as their content.
struct BoxLayout {
  static Ref<VerticalLayoutGroup> Stack(GameObject& box, float inside = Gap::Inside) {  // from top to bottom
    // Padding is in whole units, so the cast drops a fraction of `inside`.
    const int space = static_cast<int>(inside);
    return Loosen(ComponentUtil::GetOrAdd<VerticalLayoutGroup>(Ref<GameObject>(&box)), {space, space, space, space});
  }
  static Ref<HorizontalLayoutGroup> Line(GameObject& row) {  // from left to right
    // The empty braces mean no padding, unlike in a stack.
    const auto line = Loosen(ComponentUtil::GetOrAdd<HorizontalLayoutGroup>(Ref<GameObject>(&row)), {});
    line->SetChildForceExpandWidth(false);
    line->SetChildAlignment(TextAnchor::MiddleLeft);
    return line;
  }

  static void KeepHeight(GameObject& part, float height) {
    const auto room = RoomOf(part);
    room->SetPreferredHeight(height);
    room->SetFlexibleHeight(0);
  }
  static void KeepWidth(GameObject& part, float width) {
    const auto room = RoomOf(part);
    room->SetPreferredWidth(width);
    room->SetFlexibleWidth(0);
  }
  static void KeepSize(GameObject& part, Vector2 size) {
    KeepWidth(part, size.X);
    KeepHeight(part, size.Y);
  }
  static void TakeRest(GameObject& part) { RoomOf(part)->SetFlexibleWidth(1); }  // takes the rest of the row's width

 private:
  static Ref<LayoutElement> RoomOf(GameObject& part) {
    return ComponentUtil::GetOrAdd<LayoutElement>(Ref<GameObject>(&part));
  }
  template <class Group>
  static Ref<Group> Loosen(const Ref<Group>& group, const RectOffset& padding) {
    group->SetPadding(padding);
    group->SetSpacing(Gap::Small);
    group->SetChildForceExpandHeight(false);
    return group;
  }
};

}  // namespace game
