/*
 * Keeps the two objects of a notice in step with the current user's result, whichever of them
 * appears first. A new notice looks up the result, and a result that comes or goes updates the
 * notices that exist. Each path ends in Show, where null stands for no result.
 */
#include "extras/menus/results/result_notice.h"

#include "framework/system.h"
#include "menus/results/result_tables.h"
#include "model/user/current_user.h"

namespace game {

namespace {

class ResultNoticeSystem : public EntityLookup {
 public:
  struct UserNode : NodeWith<ResultComponent> {
    Has<CurrentUserComponent> User;
  };
  using NoticeNode = NodeWith<ResultNotice>;

  ResultNoticeSystem() {
    On<&ResultNoticeSystem::SyncNotice>();
    On<&ResultNoticeSystem::ShowNodeObject>();
    On<&ResultNoticeSystem::HideBoth>();
  }

  // The user is optional so that a notice without a result is handled too, and its objects get
  // hidden.
  void SyncNotice(ComponentAddedEvent&, NoticeNode& notice, All<Optional<UserNode>> user) {
    Show(*notice.Its, user ? &user->Its->Tables : nullptr);
  }
  void ShowNodeObject(ComponentAddedEvent&, UserNode& user, Each<All<NoticeNode>> notice) {
    Show(*notice->Its, &user.Its->Tables);
  }
  void HideBoth(ComponentRemovedEvent&, UserNode&, Each<All<NoticeNode>> notice) { Show(*notice->Its, nullptr); }

 private:
  static void Show(ResultNotice& notice, const IdLookupTables* result) {
    notice.First->SetActive(result != nullptr);
    notice.Second->SetActive(result && result->Done);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ResultNoticeSystem);

}  // namespace

}  // namespace game
