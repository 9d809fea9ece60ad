/*
 * Builds the notice screen and connects its list, its panel and its read button. Dispatch raises
 * RowSelectedEvent on a notice, after which NoticeHandlerSystem shows that notice in the panel and
 * refreshes the NoticeView parts of the screen. The read button raises NoticeHandlerAnnounceEvent,
 * which the system turns into two events on the current user.
 */
#include "menus/home/notice_screen.h"

#include "account/notices/entity_card.h"
#include "account/notices/notice_panel.h"
#include "framework/engine/engine.h"
#include "framework/system.h"
#include "menus/competitions/timed_entries_panel.h"
#include "menus/competitions/timed_entry_rules.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "ui/animation/animator_resetter.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/growing_scroll.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_events.h"

namespace game {

REGISTER(NoticeFilter);
REGISTER(NoticesOpenedEvent);

void NoticeFilter::Dispatch(IEntity& notice) { Service->GetEngine().ScheduleEventOfType<RowSelectedEvent>(notice); }
void NoticeFilter::OnReplace(IEntity& entry) {
  // Set before the refresh is scheduled, so that its handlers find the new time. Real time keeps
  // running when the game time is paused or scaled.
  ArrivedAt = Time::RealtimeSinceStartup();
  Service->GetEngine().ScheduleEventOfType<TimedEntryRefreshEvent>(entry);
}

/// Builds the notice screen: the list of notices on the left, the selected notice on the right.
Ref<GameObject> NoticeScreenPrefab() {
  return Ui::Prefab<NoticeScreen>(
             "NoticeScreen",
             [](NoticeScreen& screen, GameObject& object) {
               Ui::OwnEntity(object);
               screen.Resetter = object.AddComponent<AnimatorResetter>();
               screen.Resetter->Animator = object.AddComponent<Animator>();
               // The states take their names from the Resetter, because it can only return to
               // states that the controller knows.
               screen.Resetter->Animator->Controller.State(screen.Resetter->RestState);
               screen.Resetter->Animator->Controller.State(screen.Resetter->StartState, 0.3f);
               screen.Panel = NoticePanel::Build(object);
               screen.Panel->FillBar->GetGameObject()->SetActive(false);  // only needed for downloads
               // The list takes the left 30 percent of the width and the panel starts at 32, which
               // leaves a gap of 2. The lowest 15 percent on the right stay free for the read
               // button.
               Ui::Span(*screen.Panel->GetGameObject(), {0.32f, 0.15f}, {1, 1});
               GameObject& list = Ui::Area(object, "List", {0, 0}, {0.3f, 1});
               GameObject& items = GrowingScroll::BuildRows(list);
               items.SetName("Items");
               // Points to the container of the rows, not to the scroll area around it, because
               // MarkNonEmpty counts its children.
               screen.Items = items.GetTransform();
               const auto read = EntityEvents::AddButton<NoticeHandlerAnnounceEvent>(object, "Read", "newsSeen");
               // The offsets are half of the size, 160 of 320 and 24 of 48, so the button sits
               // exactly in the bottom right corner.
               Ui::Place(*read->GetGameObject(), {1, 0}, {-160, 24}, {320, 48});
             })
      ->GetGameObject();
}

namespace {

class NoticeHandlerSystem : public EntityLookup {
 public:
  static constexpr int NoticesScreenCode = 25;
  using ScreenNode = NodeWith<NoticeScreen>;
  using NoticeNode = NodeWith<NoticeFilter>;
  using User = All<NodeWith<CurrentUserComponent>>;

  NoticeHandlerSystem() {
    On<&NoticeHandlerSystem::ShowNotice>();
    On<&NoticeHandlerSystem::Announce>();
    On<&NoticeHandlerSystem::MarkNonEmpty>();
    On<&NoticeHandlerSystem::ResetAnimator>();
    On<&NoticeHandlerSystem::RefreshViews>();
  }

  void ShowNotice(RowSelectedEvent&, NoticeNode& notice, All<ScreenNode> screen, User owner) {
    screen->Its->Panel->ShowNotice(*owner->Entity, Notices->ModelFor(*notice.Entity));
  }

  void Announce(NoticeHandlerAnnounceEvent&, Node&, User user) {
    ScheduleEventOfTypeOnNode<NoticesOpenedEvent>(*user);
    ScheduleEvent(ScreenEvent(NoticesScreenCode), *user->Entity);
  }

  void MarkNonEmpty(ComponentAddedEvent&, ScreenNode& screen) {
    // Looks at the rows only when the screen appears. Notices that arrive later do not add the
    // marker.
    if (screen.Its->Items->ChildCount() > 0) screen.Entity->AddComponentIfAbsent<NoticesPresentMarker>();
  }

  void ResetAnimator(ComponentRemovedEvent&, ScreenNode& screen) {
    // The Resetter is optional. Resetting when the screen goes away lets the next opening begin
    // from the rest state.
    if (screen.Its->Resetter) screen.Its->Resetter->ResetState();
  }

  void RefreshViews(RowSelectedEvent&, NoticeNode&, All<ScreenNode> screen) {
    // Searches anew at each selection, so parts that were added or removed since need no
    // registration.
    for (const Ref<NoticeView>& view : screen->Its->GetComponentsInChildren<NoticeView>()) view->Refresh();
  }

  static inline Injected<IEntityCards> Notices;
};
INSTALL("NoticesInstaller.Install", 500, NoticeHandlerSystem);

}  // namespace

}  // namespace game
